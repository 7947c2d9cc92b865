import { type Session, shell, type WebContents } from 'electron';

/** Keeps a window on its own page: what it loads next would be given the window bridge as well. */
export function keepOnOwnPage(page: WebContents): void {
  page.on('will-navigate', (event, url) => {
    if (withoutRoute(url) === withoutRoute(page.getURL())) return; // the page loads itself again
    event.preventDefault();
    openMail(url);
  });
  page.setWindowOpenHandler(({ url }) => {
    openMail(url);
    return { action: 'deny' };
  });
}

/**
 * Pages film with the user's cameras and copy texts. The shell would grant them the microphone, the screen and what
 * others have copied as well, without a question.
 */
export function limitPermissions(session: Session): void {
  const isAllowed = (permission: string, media: readonly (string | undefined)[] = []) =>
    permission === 'clipboard-sanitized-write' ||
    // The screen is asked for without a kind.
    (permission === 'media' && media.length > 0 && media.every((kind) => kind === 'video'));
  session.setPermissionRequestHandler((_page, permission, answer, details) =>
    answer(isAllowed(permission, 'mediaTypes' in details ? details.mediaTypes : [])),
  );
  session.setPermissionCheckHandler((_page, permission, _origin, { mediaType }) =>
    isAllowed(permission, [mediaType]),
  );
}

const withoutRoute = (url: string): string => url.split('#', 1)[0];

/** Mail links are plain links in the pages; web links are asked for over their channel. */
function openMail(url: string): void {
  if (URL.canParse(url) && new URL(url).protocol === 'mailto:') void shell.openExternal(url);
}
