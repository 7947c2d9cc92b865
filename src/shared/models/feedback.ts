/** What the feedback prompts remember of a product; all its devices share one entry. */
export interface ConnectedDevices {
  pid: number;
  variant: string;
  vid: number;
  first_Time_Seen: string | null;
  has_Been_Rated: boolean;
  first_shown_notification: string | null;
  second_shown_notification: string | null;
}
