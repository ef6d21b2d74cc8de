import type { Mark, Node } from '@tiptap/pm/model';
import { NO_BREAK_SPACE, ZERO_WIDTH_SPACE } from '../../../markdown/normalise/blanks';
import { textAttribute } from '../../schema/attributes';
import { isBlank } from '../isEmptyParagraph';

/** A text, a line break, a formula or a tag, with the marks that still have to be put around it. */
export interface Leaf {
  readonly kind: 'text' | 'literal' | 'code' | 'hardBreak' | 'inlineMath' | 'verbatimInline';
  readonly text: string;
  readonly marks: readonly Mark[];
}

export interface Span {
  readonly kind: 'span';
  readonly mark: Mark;
  readonly children: readonly Part[];
}

export type Part = Leaf | Span;

const BREAK = { kind: 'hardBreak', text: '\n' } as const;

/** The content of a line as it can be stored: without the editor's own marks, and without line breaks at its end. */
export function toLeaves(nodes: readonly Node[]): Leaf[] {
  const last = nodes.findLastIndex((node) => !isBlank(node));
  const end = nodes.findIndex((node, index) => index > last && !node.isText);
  const leaves: Leaf[] = [];
  for (const leaf of nodes.slice(0, end < 0 ? undefined : end).flatMap(readLeaves)) {
    const previous = leaves.at(-1);
    if (previous?.kind === 'inlineMath' && leaf.kind === 'inlineMath') {
      leaves.push({
        kind: 'text',
        text: ' ',
        marks: leaf.marks.filter((mark) => mark.isInSet(previous.marks)),
      });
    }
    append(leaves, leaf);
  }
  return leaves;
}

function readLeaves(node: Node): Leaf[] {
  const has = (name: string) => node.marks.some(({ type }) => type.name === name);
  const marks = node.marks.filter(isWritten);
  if (node.type.name === 'hardBreak') return [{ ...BREAK, marks }];
  if (node.type.name === 'verbatimInline')
    return [{ kind: 'verbatimInline', text: textAttribute(node, 'source'), marks }];
  if (node.type.name === 'inlineMath') {
    const latex = textAttribute(node, 'latex').replace(/\s*\n\s*/g, ' ');
    return latex ? [{ kind: 'inlineMath', text: latex, marks }] : [];
  }
  if (has('code')) return [{ kind: 'code', text: node.textContent.replace(/\r\n?|\n/g, ' '), marks }];
  if (has('literal')) return [{ kind: 'literal', text: node.textContent, marks }];
  return node.textContent
    .replaceAll(ZERO_WIDTH_SPACE, '')
    .replaceAll(NO_BREAK_SPACE, ' ')
    .split(/(\r\n?|\n)/)
    .flatMap((text, index): Leaf[] =>
      index % 2 ? [{ ...BREAK, marks }] : text ? [{ kind: 'text', text, marks }] : [],
    );
}

function isWritten({ type, attrs }: Mark): boolean {
  if (type.name === 'link') return typeof attrs.href === 'string';
  return type.name === 'textColor' ? Boolean(attrs.color) : !/^(?:code|literal|wikiLink)$/.test(type.name);
}

/** Text is escaped piece by piece, so what stands together must be one piece. */
function append(parts: Part[], part: Part): void {
  const previous = parts.at(-1);
  if (previous && previous.kind !== 'span' && part.kind !== 'span' && canJoin(previous, part)) {
    parts[parts.length - 1] = { ...part, text: previous.text + part.text };
  } else parts.push(part);
}

function canJoin(one: Leaf, other: Leaf): boolean {
  const hasSameMarks =
    one.marks.length === other.marks.length && one.marks.every((mark) => mark.isInSet(other.marks));
  return one.kind === other.kind && /^(?:text|literal|code)$/.test(one.kind) && hasSameMarks;
}

/** Marks may overlap, Markdown can only nest: the one that reaches furthest goes outside, and no link is cut in two. */
export function nest(leaves: readonly Leaf[]): Part[] {
  const parts: Part[] = [];
  let at = 0;
  for (let leaf = leaves[0]; leaf; leaf = leaves[at]) {
    const [outer] = leaf.marks
      .map((mark) => ({ mark, end: findEnd(leaves, at, mark) }))
      .sort((one, other) => other.end - one.end || rank(one.mark) - rank(other.mark));
    if (!outer) {
      append(parts, leaf);
      at += 1;
      continue;
    }
    const inside = leaves
      .slice(at, outer.end)
      .map((inner) => ({ ...inner, marks: outer.mark.removeFromSet(inner.marks) }));
    for (const part of wrap(outer.mark, inside)) append(parts, part);
    at = outer.end;
  }
  return parts;
}

/** Of two that reach equally far, emphasis goes inside: `[**a**](b)` holds in any company. */
function rank({ type }: Mark): number {
  return ['link', 'textColor', 'highlight', 'underline', 'strike', 'italic', 'bold'].indexOf(type.name);
}

function findEnd(leaves: readonly Leaf[], start: number, mark: Mark): number {
  let end = start;
  while (mark.isInSet(leaves[end]?.marks ?? [])) end++;
  const link = leaves[end]?.marks.find(({ type }) => type.name === 'link');
  while (end > start && link?.isInSet(leaves[end - 1]?.marks ?? [])) end--;
  return end;
}

/** A delimiter next to a blank neither opens nor closes, so the blanks at the edges go outside. */
function wrap(mark: Mark, leaves: readonly Leaf[]): Part[] {
  const { name } = mark.type;
  const shunsBlanks = /^(?:bold|italic|strike)$/.test(name) || (name === 'highlight' && !mark.attrs.color);
  const pieces = shunsBlanks ? leaves.flatMap(splitEdges) : leaves;
  const staysInside = ({ kind, text }: Leaf) =>
    kind !== 'hardBreak' && !(shunsBlanks && kind === 'text' && !text.trim());
  const start = pieces.findIndex(staysInside);
  const end = pieces.findLastIndex(staysInside) + 1;
  if (start < 0) return nest(pieces);
  const span: Span = { kind: 'span', mark, children: nest(pieces.slice(start, end)) };
  return [...nest(pieces.slice(0, start)), span, ...nest(pieces.slice(end))];
}

/** Parts the blanks from the first and the last words of a run. */
function splitEdges(leaf: Leaf, index: number, leaves: readonly Leaf[]): Leaf[] {
  if (leaf.kind !== 'text' || !leaf.text.trim()) return [leaf];
  const { text } = leaf;
  const hasWords = (other: Leaf) => other.text.trim() !== '';
  const start = leaves.findIndex(hasWords) === index ? text.length - text.trimStart().length : 0;
  const end = leaves.findLastIndex(hasWords) === index ? text.trimEnd().length : text.length;
  return [text.slice(0, start), text.slice(start, end), text.slice(end)]
    .filter(Boolean)
    .map((part) => ({ ...leaf, text: part }));
}
