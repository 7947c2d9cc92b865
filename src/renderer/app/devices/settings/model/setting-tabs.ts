import { type SettingRow } from './device-settings';

export interface SettingTab<Row = SettingRow> {
  /** As its first row spells it. */
  readonly title: string;
  readonly rows: readonly Row[];
}

const sameGroup = (one: string, other: string) => one.toUpperCase() === other.toUpperCase();

/** One tab for each group, in the order of their first rows. */
export function tabsOf<Row>(rows: readonly Row[], groupOf: (row: Row) => string): SettingTab<Row>[] {
  const tabs: { title: string; rows: Row[] }[] = [];
  for (const row of rows) {
    const group = groupOf(row);
    const tab = tabs.find(({ title }) => sameGroup(title, group));
    if (tab) tab.rows.push(row);
    else tabs.push({ title: group, rows: [row] });
  }
  return tabs;
}
