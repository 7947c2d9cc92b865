/** As in "26 Dec 2023"; nothing for what is no date. Angular's own formatting would weigh on the window's first page. */
export function shortDate(date: Date): string {
  if (Number.isNaN(date.getTime())) return '';
  const [, month, day, year] = date.toDateString().split(' ');
  return `${Number(day)} ${month} ${year}`;
}
