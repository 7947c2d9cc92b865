import { type SerializedDevice } from '@shared/models';

type Names = Pick<SerializedDevice, 'deviceName' | 'customName'>;

export const displayName = ({ deviceName, customName }: Names): string => customName || deviceName;

/** "Morva Altus 75" → "Morva", "Altus 75": the maker's name has a line of its own. */
function atFirstBlank(name: string): string[] {
  const blank = name.indexOf(' ');
  return blank > 0 ? [name.slice(0, blank), name.slice(blank + 1)] : [name];
}

/** On a tile whatever the user called the device stands as it is. */
export const tileNameLines = ({ deviceName, customName }: Names): string[] =>
  customName ? [customName] : atFirstBlank(deviceName);

/** On the device's own page a custom name that is just the product's name is set as the product's name. */
export const pageNameLines = ({ deviceName, customName }: Names): string[] =>
  customName && customName !== deviceName ? [customName] : atFirstBlank(deviceName);
