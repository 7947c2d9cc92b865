import { PAGE_SCHEME } from '@shared/contract/addresses';
import { type Session, session } from 'electron';

/** Lasting, since the shell keeps the pages' compiled code with it. */
export const PAGE_SESSION = 'persist:pages';

/** Nobody can listen there. */
const NOWHERE = '127.0.0.1:0';

/**
 * The pages' own session, without a network: whatever they load is answered here. The content policy alone would let a
 * page that an attacker has taken over film the room for a stranger, in a call between browsers.
 */
export function openPageSession(answer: (address: string) => Promise<Response>): void {
  const pages = session.fromPartition(PAGE_SESSION);
  void pages.setProxy({ proxyRules: NOWHERE, proxyBypassRules: '<-loopback>' });
  limitPermissions(pages);
  pages.protocol.handle(PAGE_SCHEME, ({ url }) => answer(url));
  // No page checks spelling, yet the shell would ask for its dictionary on the internet, at each start.
  for (const each of [pages, session.defaultSession]) each.setSpellCheckerLanguages([]);
}

/**
 * Pages film with the user's cameras and copy texts. The shell would grant them the microphone, the screen and what
 * others have copied as well, without a question.
 */
function limitPermissions(pages: Session): void {
  const isAllowed = (permission: string, media: readonly (string | undefined)[] = []) =>
    permission === 'clipboard-sanitized-write' ||
    // The screen is asked for without a kind.
    (permission === 'media' && media.length > 0 && media.every((kind) => kind === 'video'));
  pages.setPermissionRequestHandler((_page, permission, answer, details) =>
    answer(isAllowed(permission, 'mediaTypes' in details ? details.mediaTypes : [])),
  );
  pages.setPermissionCheckHandler((_page, permission, _origin, { mediaType }) =>
    isAllowed(permission, [mediaType]),
  );
}
