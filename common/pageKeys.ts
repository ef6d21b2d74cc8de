import type { findPageAction } from './commands';

/**
 * What a page can begin in the same moment in which its system-wide key is pressed there. The user types on at once, and by
 * the time the core has heard of the key, these words would stand in the note that had the focus.
 */
export type PageAction = NonNullable<ReturnType<typeof findPageAction>>;

/**
 * Dispatched on the `window` of the page where such a key is pressed, with the action as its `detail`. The core acts on the
 * key, unless somebody in the page prevents that.
 */
export const PAGE_KEY_EVENT = 'zezar-page-key';

/** A pressed key, as the browser tells of it. */
export interface KeyPress {
  /** What the key types, or its name. */
  readonly key: string;
  /** Where it lies on the keyboard. */
  readonly code: string;
  readonly ctrlKey: boolean;
  readonly shiftKey: boolean;
  readonly altKey: boolean;
  readonly metaKey: boolean;
}
