/*
 * Makes the subgraph headings of a flowchart distinct from each other and from its known nodes. It
 * first scans the lines for names, then rewrites the headings from top to bottom through one
 * `SubgraphIds`, which holds the ids in use and the replacements made. Style lines follow from
 * those replacements, and subgraphs without content lose their heading and `end` line last.
 */
import { mayNameNodes } from './mermaidSyntax';

const SUBGRAPH = /^(\s*)subgraph(?:\s+(.*?))?\s*$/;
const END = /^\s*end\s*;?\s*$/;
const NO_CONTENT = /^\s*(?:$|%%|(?:direction|style|classDef|class|linkStyle|click)\b)/;
const LABEL = /"[^"]*"|\|[^|]*\|/g;
const LINK_OR_AND = /-{2,}[->ox]|={2,}[=>ox]|-?\.+->?|~{3,}|&/;
const ID = /^[\p{L}_](?:[\p{L}\p{N}_]|-(?![-.]))*/u;
const ID_WITH_SHAPE = new RegExp(`${ID.source.slice(1)}(?=\\s*[[({>])`, 'gu');

/** Gives each subgraph of a flowchart an id that the converter can tell from the nodes, and drops empty ones. */
export function normalizeSubgraphs(source: string): string {
  if (!source.includes('subgraph')) return source;
  const lines = source.split('\n');
  // Names in links and lists bar only generated ids, not written ones, so a subgraph to which a
  // link points can keep its id.
  const ids = new SubgraphIds(findNodeIds(lines), new Set(lines.flatMap(findNames)));
  const renamed = lines.map((line) => {
    const [found, indent, heading = ''] = SUBGRAPH.exec(line) ?? [];
    return found ? `${indent}subgraph ${ids.rewriteHeading(heading)}` : line;
  });
  // A second pass, since a style line may stand above the heading whose id it names.
  const restyled = renamed.map((line) =>
    line.replace(/(?<=^\s*style\s+)\S+/, (target) => ids.replacements.get(target) ?? target),
  );
  return dropEmptySubgraphs(restyled).join('\n');
}

/** Ids that can't be those of a subgraph: they are written with a shape, or the subgraph would lie in itself. */
function findNodeIds(lines: readonly string[]): Set<string> {
  const contents = new Map<string, Set<string>>();
  const open: string[] = [];
  for (const line of lines) {
    const heading = SUBGRAPH.exec(line);
    // `null` means no heading, while an empty string is a heading without a readable id. That one
    // is pushed too, so that its `end` doesn't close the subgraph around it.
    const id = heading && (ID.exec(heading[2] ?? '')?.[0] ?? '');
    for (const name of id === null ? findNames(line) : [id]) {
      for (const outer of open) contents.set(outer, (contents.get(outer) ?? new Set()).add(name));
    }
    if (id !== null) open.push(id);
    else if (END.test(line)) open.pop();
  }

  const liesInItself = (id: string) => {
    // With B listed in A and A listed in B, the set for A starts as {B} and gains A from B's
    // contents, so A lies in itself.
    const inside = new Set(contents.get(id));
    // A set also visits what is added on the way.
    for (const name of inside) for (const deeper of contents.get(name) ?? []) inside.add(deeper);
    return inside.has(id);
  };
  const withShape = lines
    .filter(mayNameNodes)
    .flatMap((line) => line.replace(LABEL, '').match(ID_WITH_SHAPE) ?? []);
  return new Set([...withShape, ...[...contents.keys()].filter(liesInItself)]);
}

/** What a line links or lists, be it nodes or subgraphs. */
function findNames(line: string): string[] {
  if (!mayNameNodes(line)) return [];
  const pieces = line.replace(LABEL, '').split(LINK_OR_AND);
  return pieces.flatMap((piece) => ID.exec(piece.trim()) ?? []);
}

class SubgraphIds {
  /** From the id that was written to the one in its place. */
  readonly replacements = new Map<string, string>();
  private readonly used = new Set<string>();
  private count = 0;

  constructor(
    private readonly nodeIds: ReadonlySet<string>,
    private readonly names: ReadonlySet<string>,
  ) {}

  /** The heading is what follows the word "subgraph". */
  rewriteHeading(heading: string): string {
    if (heading === '') return this.takeNewId();
    const [titled, id, title = ''] = /^([^\s[\](){}"']+)?\s*\[(.*)\]$/.exec(heading) ?? [];
    if (titled)
      return withTitle(id && !/^flowchart_/i.test(id) && this.keep(id) ? id : this.replace(id), title);
    if (isId(heading)) return this.keep(heading) ? heading : withTitle(this.takeNewId(), heading);
    // `v1.0` is no id, so it becomes `sg_1 ["v1.0"]`, and a style line for `v1.0` moves to `sg_1`.
    // For a heading with spaces or an opening quote nothing is recorded.
    return withTitle(this.replace(/\s|^["']/.test(heading) ? undefined : heading), heading);
  }

  private keep(id: string): boolean {
    if (!isId(id) || this.nodeIds.has(id) || this.used.has(id)) return false;
    this.used.add(id);
    return true;
  }

  private replace(oldId: string | undefined): string {
    const id = this.takeNewId();
    // If a node has the old id too, style lines keep aiming at that node.
    if (oldId && !this.nodeIds.has(oldId)) this.replacements.set(oldId, id);
    return id;
  }

  private takeNewId(): string {
    // The names are checked first because `keep` claims the id when it succeeds. If `sg_1` is
    // already a node's name, `sg_2` is tried next.
    do this.count += 1;
    while (this.names.has(`sg_${this.count}`) || !this.keep(`sg_${this.count}`));
    return `sg_${this.count}`;
  }
}

function isId(text: string): boolean {
  return ID.exec(text)?.[0] === text;
}

function withTitle(id: string, title: string): string {
  const cleaned = title
    .trim()
    .replace(/^["']+|["']+$/g, '')
    .replaceAll('"', "'")
    .trim();
  return `${id} ["${cleaned || id}"]`;
}

function dropEmptySubgraphs(lines: readonly string[]): string[] {
  const dropped = new Set<number>();
  // A line of content counts for each open subgraph, so an outer one survives through its inner
  // one. Headings don't count, so an empty subgraph doesn't save the one around it.
  const open: { readonly start: number; hasContent: boolean }[] = [];
  lines.forEach((line, index) => {
    if (SUBGRAPH.test(line)) open.push({ start: index, hasContent: false });
    else if (END.test(line)) {
      const closed = open.pop();
      if (closed && !closed.hasContent) dropped.add(closed.start).add(index);
    } else if (!NO_CONTENT.test(line)) for (const subgraph of open) subgraph.hasContent = true;
  });
  return lines.filter((_line, index) => !dropped.has(index));
}
