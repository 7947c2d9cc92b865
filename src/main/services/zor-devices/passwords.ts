import { type MorvaDeviceSetting, enumSettingCtrlType } from '@shared/models';

/** The row that leads to the password of a device, which itself is kept apart from the settings. */
export const isPassword = ({ cntrlType }: Pick<MorvaDeviceSetting, 'cntrlType'>): boolean =>
  cntrlType === enumSettingCtrlType.PWDTEXTBOX;

/** Setting rows as they may be written down. */
export const withoutPasswords = <Row extends Pick<MorvaDeviceSetting, 'cntrlType' | 'currValue'>>(
  rows: readonly Row[],
  instead = '•••',
): Row[] => rows.map((row) => (isPassword(row) && row.currValue ? { ...row, currValue: instead } : row));
