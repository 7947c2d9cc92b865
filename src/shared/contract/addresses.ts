/** The pages' own scheme. */
export const PAGE_SCHEME = 'pallex';

/** Origin of the program's pages: whoever speaks from here is listened to. */
export const PAGES = `${PAGE_SCHEME}://pages`;

/**
 * Origin of the pictures on this computer, each at its whole path as one component. No page of the program: a drawing
 * may hold a script.
 */
export const PICTURES = `${PAGE_SCHEME}://pictures`;
