import { isImeComposing } from './isImeComposing';

type Key = Parameters<typeof isImeComposing>[0] & { readonly key: string };

/** The way out of a text that keeps Tab for itself, for whoever has no mouse: right after Escape, Tab moves the focus. */
export class TabAfterEscape {
  private isOpen = false;

  /** Is told of every key, and answers whether to leave it to the browser. */
  readonly takes = (event: Key): boolean => {
    if (event.key === 'Tab') return this.isOpen;
    if (event.key !== 'Shift') this.isOpen = event.key === 'Escape' && !isImeComposing(event);
    return false;
  };

  /** For a click, and when the focus has gone. */
  readonly forget = (): void => {
    this.isOpen = false;
  };
}
