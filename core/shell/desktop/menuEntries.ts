import type { MenuEntry } from '../thread/protocol';
import type { MenuItem } from '../types';

/** A menu as it travels to the desktop, and what each item does when its number comes back. */
export interface NumberedMenu {
  readonly entries: readonly MenuEntry[];
  click(id: number): void;
}

export function numberMenu(items: readonly MenuItem[]): NumberedMenu {
  const actions: (() => void)[] = [];

  const toEntry = (item: MenuItem): MenuEntry[] => {
    switch (item.type) {
      case 'separator':
        return [{ type: 'separator' }];
      case 'submenu':
        return [{ type: 'submenu', label: item.label, entries: item.items.flatMap(toEntry) }];
      case 'role':
        return []; // only macOS knows these, and only in the menu at the top of the screen
      default: {
        const id = actions.push(item.click ?? (() => {}));
        const { label, accelerator } = item;
        const isChecked = item.type === 'checkbox' ? (item.checked ?? false) : undefined;
        return [{ type: 'item', id, label, accelerator, isEnabled: item.enabled ?? true, isChecked }];
      }
    }
  };

  return { entries: items.flatMap(toEntry), click: (id) => actions[id - 1]?.() };
}
