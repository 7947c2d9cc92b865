/** How the two texts are written down: the numbers of sections and clauses come from their places. */
export interface LegalSection {
  readonly title: string;
  readonly clauses: readonly LegalClause[];
  /** A short section needs no numbers within it. */
  readonly isUnnumbered?: boolean;
}

/** Plain text, or text with one link in it. */
export type LegalClause = string | LinkedClause | { readonly subheading: string };

export interface LinkedClause {
  readonly before: string;
  readonly link: string;
  readonly address: string;
  readonly after: string;
}

export const latestUpdate = '2026-03-02';
