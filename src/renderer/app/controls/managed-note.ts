/** Stands wherever the organisation has decided for its users. */
export const managedNote = 'This setting is managed by your organisation';
