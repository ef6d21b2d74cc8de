import { Variant } from '@jellybrick/dbus-next';
import type { MenuEntry } from '../../protocol';

/** A menu or an entry of one, as panels read it. */
export interface MenuNode {
  readonly id: number;
  readonly properties: Readonly<Record<string, Variant>>;
  readonly children: readonly MenuNode[];
  /** The item's number in the program. */
  readonly itemId?: number;
}

/** The whole menu under its root, which always has the id 0. `nextId` numbers everything else. */
export function buildMenuTree(entries: readonly MenuEntry[], nextId: () => number): MenuNode {
  const toNode = (entry: MenuEntry): MenuNode => {
    const id = nextId();
    switch (entry.type) {
      case 'separator':
        return { id, properties: { type: text('separator') }, children: [] };
      case 'submenu':
        return {
          id,
          properties: { label: label(entry.label), ...SUBMENU },
          children: entry.entries.map(toNode),
        };
      case 'item':
        return { id, properties: describeItem(entry), children: [], itemId: entry.id };
    }
  };
  return { id: 0, properties: SUBMENU, children: entries.map(toNode) };
}

const text = (value: string) => new Variant('s', value);
const SUBMENU = { 'children-display': text('submenu') };

const CONTROL_KEYS = ['CmdOrCtrl', 'Ctrl'];

/** A single underscore would underline the letter after it. */
const label = (value: string) => text(value.replaceAll('_', '__'));

function describeItem(item: Extract<MenuEntry, { type: 'item' }>): Record<string, Variant> {
  const properties: Record<string, Variant> = {
    label: label(item.label),
    enabled: new Variant('b', item.isEnabled),
  };
  if (item.accelerator) properties.shortcut = new Variant('aas', [toShortcut(item.accelerator)]);
  if (item.isChecked !== undefined) {
    properties['toggle-type'] = text('checkmark');
    properties['toggle-state'] = new Variant('i', item.isChecked ? 1 : 0);
  }
  return properties;
}

function toShortcut(accelerator: string): readonly string[] {
  return accelerator.split('+').map((key) => (CONTROL_KEYS.includes(key) ? 'Control' : key));
}

export function withDescendants(node: MenuNode): readonly MenuNode[] {
  return [node, ...node.children.flatMap(withDescendants)];
}
