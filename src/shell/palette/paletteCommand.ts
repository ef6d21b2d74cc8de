import type { ReactElement } from 'react';
import type { ShortcutTable } from '../../../common/types/system/shortcut';

export interface PaletteCommand {
  readonly id: string;
  readonly title: string;
  readonly description: string;
  readonly category: string;
  readonly icon: ReactElement;
  /** The key that does the same without the palette. */
  readonly findKey?: (shortcuts: ShortcutTable) => string | undefined;
  /** Closes the palette when it sees fit: at once, when it is done, or after a failure not at all. */
  readonly run: (close: () => void) => void | Promise<void>;
}
