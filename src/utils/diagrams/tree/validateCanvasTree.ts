/*
 * Walks a described tree from the root down, checks each node before its children, and builds the
 * nodes on which the layout later records its sizes. One `Seen` goes through the whole walk and
 * gathers the count, the ids and the lists of links. The links are checked only after the walk,
 * because an edge may name a node that is read later than its own.
 */
import { lookupPrimitive } from '../primitives/registry';
import { checkNumbers } from './checkNumbers';
import { Props } from './Props';
import type { CanvasNode } from './types';

const MAX_NODES = 300;
const MAX_DEPTH = 16;

/** What the check has met so far. */
interface Seen {
  count: number;
  readonly ids: Set<unknown>;
  /**
   * One list for the connectors, then one for each node in the order of the walk. Faults in links
   * are told in that order.
   */
  readonly links: (readonly unknown[])[];
}

/** Checks a described tree and gives the nodes to lay out. The first fault is thrown, worded for a model. */
export function validateCanvasTree(root: unknown, connectors?: unknown): CanvasNode {
  const seen: Seen = { count: 0, ids: new Set(), links: [requireList(connectors, 'connectors')] };
  const tree = readNode(root, 0, seen);
  for (const link of seen.links.flat()) {
    const { from, to } = new Props(link).values;
    if (!seen.ids.has(from) || !seen.ids.has(to)) throw new Error(`连线引用不存在的节点：${from} → ${to}`);
  }
  return tree;
}

function readNode(described: unknown, depth: number, seen: Seen): CanvasNode {
  // Stands before everything else, so that the recursion ends at the 301st node or at depth 17,
  // however large the input is.
  if (++seen.count > MAX_NODES || depth > MAX_DEPTH) throw new Error('画布结构过于复杂，请减少节点或嵌套');

  const fields = new Props(described).values;
  const { type } = fields;
  const measure = typeof type === 'string' && lookupPrimitive(type);
  if (!measure) throw new Error(`不支持的画布节点：${type}`);

  const props = new Props(fields.props);
  const id = props.has('id') ? claimId(props.get('id'), seen.ids) : undefined;
  checkNumbers(type, props);
  if (type === 'icon') checkSymbol(props.text('symbol'));
  const entries = requireList(fields.children, 'children');
  seen.links.push(requireList(props.get('edges'), 'edges'));

  // Empty entries go before they are read, and so count towards no limit.
  const children = entries.filter(Boolean).map((child) => readNode(child, depth + 1, seen));
  return { type, id, props, children, measure, _w: 0, _h: 0 };
}

function claimId(id: unknown, taken: Set<unknown>): string {
  if (typeof id !== 'string' || id === '' || taken.has(id)) throw new Error(`重复或无效的节点 id：${id}`);
  taken.add(id);
  return id;
}

/** Models like to name an icon as an icon library would. */
function checkSymbol(symbol: string): void {
  // Three characters or more, the first a letter: "Bike" is refused, while "ok" and any emoji
  // pass.
  if (/^[a-z][a-z_-]{2,}$/i.test(symbol)) {
    throw new Error(`icon.symbol 要写 emoji 或单个符号（如 🚲 ★ ✓），不是名称：${symbol}`);
  }
}

function requireList(value: unknown, name: string): readonly unknown[] {
  // Only null and undefined stand for an empty list. An empty string or 0 is refused.
  const list = value ?? [];
  if (!Array.isArray(list)) throw new Error(`${name} 必须为数组`);
  return list;
}
