import { startDesktop } from './desktop';
import { startFrame } from './frame';

// One script, two roles: in a window's frame it is the shell's side of the page, else it draws the desktop.
const { page } = (document.currentScript as HTMLScriptElement).dataset;
const isInsidePage = parent !== top; // such a frame gets no window bridge
if (!page) startDesktop();
else if (!isInsidePage) startFrame(Number(page));
