/** High enough for all of the content as long as the screen is; then the content scrolls. */
export function windowHeight(
  header: number,
  content: number,
  screen: Pick<Screen, 'height' | 'availHeight'>,
): number {
  const whole = header + content;
  return Math.min(whole > screen.height ? screen.height - header : whole, screen.availHeight);
}
