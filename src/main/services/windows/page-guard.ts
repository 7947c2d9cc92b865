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

const withoutRoute = (url: string): string => url.split('#', 1)[0];

/** Mail links are plain links in the pages; web links are asked for over their channel. */
function openMail(url: string): void {
  if (URL.canParse(url) && new URL(url).protocol === 'mailto:') void shell.openExternal(url);
}
