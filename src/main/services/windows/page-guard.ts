import { shell, type WebContents } from 'electron';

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
 * Lets a page call no other browser. Even without a network the shell looks up any name that a page makes up for such a
 * call, and a name can carry what the page knows. So the preload script takes the means to call away. An empty frame
 * would bring them back: it ends the page, since none of the program's embeds anything.
 */
export function keepToItself(page: WebContents): void {
  // Datagrams go around the proxy of the session.
  page.setWebRTCIPHandlingPolicy('disable_non_proxied_udp');
  page.on('frame-created', (_event, { frame }) => {
    if (frame?.parent) page.forcefullyCrashRenderer();
  });
}

const withoutRoute = (url: string): string => url.split('#', 1)[0];

/** Mail links are plain links in the pages; web links are asked for over their channel. */
function openMail(url: string): void {
  if (URL.canParse(url) && new URL(url).protocol === 'mailto:') void shell.openExternal(url);
}
