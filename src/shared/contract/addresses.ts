/** The maker's public web site. */
export const MAKER_SITE = 'https://www.morva.example';

/** The maker's remote-management service. */
export const ONDRIX_SITE = 'https://ondrix.morva.example';

/** The pages' own scheme. */
export const PAGE_SCHEME = 'pallex';

/** Origin of the program's pages: whoever speaks from here is listened to. */
export const PAGES = `${PAGE_SCHEME}://pages`;

/**
 * Origin of the pictures on this computer, each at its whole path as one component. No page of the program: a drawing
 * may hold a script.
 */
export const PICTURES = `${PAGE_SCHEME}://pictures`;
