import os from 'node:os';

/** Tells the maker that the program has started, and where. Its keys are written in the order in which they stand. */
export interface MorvaSystemInfo {
  kvuStatus: 'started';
  kvuVersion: string;
  osVersion: string;
  platform: string;
  username: string;
  pcname: string;
  documentType: 'systeminfo';
}

/** Names of people and their computers leave the computer only where the IT department wants it. */
export const getUsername = (isShared: boolean): string => (isShared ? os.userInfo().username : '');
export const getPCname = (isShared: boolean): string => (isShared ? os.hostname() : '');

export const getSystemInfoStart = (version: string, areNamesShared: boolean): MorvaSystemInfo => ({
  kvuStatus: 'started',
  kvuVersion: version,
  osVersion: os.release(),
  platform: os.platform(),
  username: getUsername(areNamesShared),
  pcname: getPCname(areNamesShared),
  documentType: 'systeminfo',
});
