import { type MorvaDeviceSetting, enumSettingCtrlType } from '@shared/models';

/** Setting rows as they may be written down. */
export const withoutPasswords = <Row extends Pick<MorvaDeviceSetting, 'cntrlType' | 'currValue'>>(
  rows: readonly Row[],
  instead = '•••',
): Row[] =>
  rows.map((row) =>
    row.cntrlType === enumSettingCtrlType.PWDTEXTBOX && row.currValue ? { ...row, currValue: instead } : row,
  );
