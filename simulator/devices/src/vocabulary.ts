/** The enumerations and setting names that the simulated devices share with the program. */
export * from '@shared/models/sdk-enums';
export { deviceSettingGuids, magicGUIDkeys } from '@shared/models/device-setting-keys';
