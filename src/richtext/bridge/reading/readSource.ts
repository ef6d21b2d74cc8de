import type { Node, Schema } from '@tiptap/pm/model';
import { isEmptyParagraph } from '../isEmptyParagraph';
import { BlockReader } from './BlockReader';
import { readHtmlTable } from './htmlTable';
import { LINE_END, readOutline } from './outline';
import { parseBlock } from './parseBlock';
import type { References } from './parser';

/** What stands between two blocks, with the line ends on both sides. */
interface Gap {
  readonly text: string;
  readonly emptyParagraphs: number;
}

/** A top-level block of a stored text, and what it became. */
export interface SourceBlock {
  readonly above: Gap;
  readonly kind: string;
  readonly text: string;
  readonly nodes: readonly Node[];
}

export interface Source {
  readonly blocks: readonly SourceBlock[];
  readonly end: Gap;
  readonly references: References;
  /** Those of the blocks, with the empty paragraphs of the gaps. */
  readonly nodes: readonly Node[];
}

/** The parser passes over whatever lies deeper. */
const DEEPEST_LEVEL = 99;

/** Each block is read by itself, so that it is known which bytes made which nodes. */
export function readSource(schema: Schema, text: string): Source {
  const { blocks: outline, references } = readOutline(text);
  const blocks: SourceBlock[] = [];
  let done = 0;
  for (const { kind, from, to } of outline) {
    const block = { kind, text: text.slice(from, to) };
    const nodes = readBlock(schema, block, references);
    if (nodes.every(isEmptyParagraph)) continue;
    blocks.push({ ...block, nodes, above: readGap(text.slice(done, from), blocks.length > 0, true) });
    done = to;
  }
  const end = readGap(text.slice(done), blocks.length > 0, false);

  const fill = ({ emptyParagraphs }: Gap) =>
    Array.from({ length: emptyParagraphs }, () => schema.node('paragraph'));
  const nodes = [...blocks.flatMap((block) => [...fill(block.above), ...block.nodes]), ...fill(end)];
  return { blocks, end, references, nodes };
}

export function readBlock(
  schema: Schema,
  { kind, text }: Pick<SourceBlock, 'kind' | 'text'>,
  references: References,
): readonly Node[] {
  const source = text.replace(LINE_END, '\n');
  const verbatim = () => schema.node('verbatimBlock', { source });
  const tokens = parseBlock(kind, source, references);
  if (!tokens) return [readHtmlTable(schema, source) ?? verbatim()];
  if (tokens.some(({ level }) => level >= DEEPEST_LEVEL)) return [verbatim()];
  const nodes = new BlockReader(schema, tokens).readAll();
  return nodes.length > 0 ? nodes : [verbatim()];
}

/** One empty line parts two blocks. Each further one is an empty paragraph. */
function readGap(text: string, hasBlockAbove: boolean, hasBlockBelow: boolean): Gap {
  const lines = text.split(LINE_END).slice(hasBlockAbove ? 1 : 0, hasBlockBelow ? -1 : undefined);
  const empty = text === '' ? 0 : lines.filter((line) => line === '').length;
  return { text, emptyParagraphs: Math.max(0, hasBlockAbove && hasBlockBelow ? empty - 1 : empty) };
}
