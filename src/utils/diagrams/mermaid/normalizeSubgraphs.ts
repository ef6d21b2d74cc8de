import { hasLink, isIdentifier, MERMAID_LINK_OPERATORS, mayNameNodes } from './mermaidSyntax';

const SUBGRAPH = /^(\s*)subgraph(?:\s+(.*?))?\s*$/;
const END = /^\s*end\s*;?\s*$/;
const NO_CONTENT = /^\s*(?:$|%%|(?:direction|style|classDef|class|linkStyle|click)\b)/;
// The ends of "o--" and "x--" are left to the node: `foo-->bar` links "foo".
const OPERATORS = MERMAID_LINK_OPERATORS.filter((operator) => !/^[ox]/.test(operator));
const LINK = new RegExp(`(?:${OPERATORS.join('|').replaceAll('.', '\\.')})\\s*(?:\\|[^|]*\\|)?`);

/** Gives each subgraph of a flowchart an id that the converter can tell from the nodes, and drops empty ones. */
export function normalizeSubgraphs(source: string): string {
  if (!source.includes('subgraph')) return source;
  const lines = source.split('\n');
  const ids = new SubgraphIds(new Set(lines.filter(mayNameNodes).flatMap(findNodeIds)));
  const renamed = lines.map((line) => {
    const [found, indent, heading = ''] = SUBGRAPH.exec(line) ?? [];
    return found ? `${indent}subgraph ${ids.rewriteHeading(heading)}` : line;
  });
  const restyled = renamed.map((line) =>
    line.replace(/(?<=^\s*style\s+)\S+/, (target) => ids.replacements.get(target) ?? target),
  );
  return dropEmptySubgraphs(restyled).join('\n');
}

function findNodeIds(line: string): string[] {
  const withShape = line.match(/[A-Za-z_]\w*(?=\s*[[({>])/g) ?? [];
  const pieces = hasLink(line) ? line.split(LINK) : [];
  return [...withShape, ...pieces.flatMap((piece) => /^[A-Za-z_]\w*/.exec(piece.trim()) ?? [])];
}

class SubgraphIds {
  /** From the id that was written to the one in its place. */
  readonly replacements = new Map<string, string>();
  private readonly used = new Set<string>();
  private count = 0;

  constructor(private readonly nodeIds: ReadonlySet<string>) {}

  /** The heading is what follows the word "subgraph". */
  rewriteHeading(heading: string): string {
    if (heading === '') return this.takeNewId();
    const [titled, id, title = ''] = /^([^\s[\](){}"']+)?\s*\[(.*)\]$/.exec(heading) ?? [];
    if (titled)
      return withTitle(id && !/^flowchart_/i.test(id) && this.keep(id) ? id : this.replace(id), title);
    if (isIdentifier(heading)) return this.keep(heading) ? heading : withTitle(this.takeNewId(), heading);
    return withTitle(this.replace(/\s|^["']/.test(heading) ? undefined : heading), heading);
  }

  private keep(id: string): boolean {
    if (!isIdentifier(id) || this.nodeIds.has(id) || this.used.has(id)) return false;
    this.used.add(id);
    return true;
  }

  private replace(oldId: string | undefined): string {
    const id = this.takeNewId();
    if (oldId && !this.nodeIds.has(oldId)) this.replacements.set(oldId, id);
    return id;
  }

  private takeNewId(): string {
    do this.count += 1;
    while (!this.keep(`sg_${this.count}`));
    return `sg_${this.count}`;
  }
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
