/** Cameras name most of their controls in capitals. */
export const labelOf = ({ name }: { name: string }): string => name.charAt(0) + name.slice(1).toLowerCase();
