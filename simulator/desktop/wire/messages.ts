/** What a window's page and the service process tell each other over the page's connection. */
export type FromPage =
  | readonly ['send', channel: string, args: unknown[]]
  | readonly ['invoke', id: number, channel: string, args: unknown[]]
  | readonly ['page', event: PageEvent, detail?: string];

export type ToPage =
  | readonly ['push', channel: string, args: unknown[]]
  | readonly ['keys', key: string, modifiers: KeyboardEventInit]
  | readonly ['answer', id: number, value: unknown]
  | readonly ['failure', id: number, text: string];

export type PageEvent =
  'dom-ready' | 'did-finish-load' | 'did-navigate-in-page' | 'title' | 'key' | 'open' | 'will-navigate';
