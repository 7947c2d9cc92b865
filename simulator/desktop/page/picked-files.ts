import { withKey } from './key';

const paths = new WeakMap<File, string>();

/**
 * A browser doesn't tell where a picked file lies, so the program gets a copy. The answer is due at once, which only
 * the old kind of request can do.
 */
export function pathForFile(file: File): string {
  const known = paths.get(file);
  if (known !== undefined) return known;
  const request = new XMLHttpRequest();
  request.open('POST', withKey(`/picked/${encodeURIComponent(file.name)}`), false);
  request.send(file);
  if (request.status !== 200) throw new Error(`The simulated desktop could not copy ${file.name}`);
  paths.set(file, request.responseText);
  return request.responseText;
}
