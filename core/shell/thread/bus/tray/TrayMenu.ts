import { Variant } from '@jellybrick/dbus-next';
import type { MenuEntry } from '../../protocol';
import { NOTHING, type OwnObject, type Reply } from '../SessionBus';
import { buildMenuTree, type MenuNode, withDescendants } from './menuTree';

const NODE = '(ia{sv}av)';

/** The icon's menu. Panels ask for it piece by piece, draw it themselves and report what the user does. */
export class TrayMenu implements OwnObject {
  readonly path = '/Menu';
  readonly interface = 'com.canonical.dbusmenu';

  private root: MenuNode = buildMenuTree([], () => 0);
  private nodes = new Map<unknown, MenuNode>();
  private revision = 0;
  private lastId = 0;

  constructor(private readonly clicked: (itemId: number) => void) {}

  setEntries(entries: readonly MenuEntry[]): void {
    // Numbers are never used twice: a click in the old menu must not hit an item of the new one.
    this.root = buildMenuTree(entries, () => ++this.lastId);
    this.nodes = new Map(withDescendants(this.root).map((node) => [node.id, node]));
    this.revision++;
  }

  /** What tells panels to read the menu anew. */
  get layoutUpdate(): Reply {
    return ['ui', [this.revision, this.root.id]];
  }

  getProperties(): Readonly<Record<string, Variant>> {
    return {
      Version: new Variant('u', 3),
      TextDirection: new Variant('s', 'ltr'),
      Status: new Variant('s', 'normal'),
      IconThemePath: new Variant('as', []),
    };
  }

  answer(method: string, args: readonly unknown[]): Reply | undefined {
    switch (method) {
      case 'GetLayout': {
        const node = this.nodes.get(args[0]);
        return node && [`u${NODE}`, [this.revision, layOut(node, Number(args[1]))]];
      }
      case 'GetGroupProperties': {
        const wanted = this.findNodes(args[0]).map(({ id, properties }) => [id, properties]);
        return ['a(ia{sv})', [wanted]];
      }
      case 'GetProperty': {
        const property = this.nodes.get(args[0])?.properties[String(args[1])];
        return property && ['v', [property]];
      }
      // Panels use either the single or the group form of the next two.
      case 'Event':
        this.hear(args);
        return NOTHING;
      case 'EventGroup':
        for (const event of toList(args[0])) this.hear(toList(event));
        return ['ai', [[]]];
      case 'AboutToShow':
        return ['b', [false]];
      case 'AboutToShowGroup':
        return ['aiai', [[], []]];
      default:
        return undefined;
    }
  }

  private hear([id, event]: readonly unknown[]): void {
    const itemId = this.nodes.get(id)?.itemId;
    if (event === 'clicked' && itemId !== undefined) this.clicked(itemId);
  }

  /** An empty list of numbers asks for all. */
  private findNodes(ids: unknown): readonly MenuNode[] {
    const wanted = toList(ids);
    return [...this.nodes.values()].filter(({ id }) => wanted.length === 0 || wanted.includes(id));
  }
}

/** A node with the levels below it, as many as asked for; a negative number asks for all. */
function layOut({ id, properties, children }: MenuNode, levels: number): readonly unknown[] {
  const shown = levels === 0 ? [] : children;
  return [id, properties, shown.map((child) => new Variant(NODE, layOut(child, levels - 1)))];
}

function toList(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : [];
}
