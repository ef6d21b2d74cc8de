import type { Mark, Node, Schema } from '@tiptap/pm/model';
import { angleBracketUrl } from '../../../utils/links/linkTargets';
import { textAttribute } from '../../schema/attributes';
import { cssColorToHex } from '../cssColorToHex';
import { readInline } from '../reading/InlineReader';
import { parseLine, parseMarkdown, type References } from '../reading/parser';
import { ESCAPES } from './escapes';
import { InlineWriter, listParts, type Place, type Precaution } from './InlineWriter';
import { type Leaf, nest, type Span, toLeaves } from './spans';

/** Beyond so many marks in one paragraph, trying them one by one would take too long. */
const MOST_SINGLE_TRIALS = 100;

/**
 * Whether a delimiter holds, or a character is markup, depends on all that stands around it. So the parser is asked: the
 * plainest form is written and read back, and where it comes back otherwise, the fewest precautions are found that help.
 */
export function writeInline(nodes: readonly Node[], place: Place, references: References): string {
  const leaves = toLeaves(nodes);
  const schema = nodes[0]?.type.schema;
  if (!schema || leaves.length === 0) return '';
  const parts = nest(leaves);
  const spans = listParts(parts).filter((part) => part.kind === 'span');
  const write = (precautions: Iterable<Precaution>) =>
    new InlineWriter(parts, place, new Set(precautions), references).write();
  const meaning = describe(leaves);
  const isLine = place === 'line' || place === 'task' || leaves.some(({ kind }) => kind === 'verbatimInline');
  const holds = (text: string) => readBack(schema, text, isLine, references) === meaning;

  // Some programs show the title of a callout as it is stored, backslashes and all.
  const isCallout = parts[0]?.kind === 'text' && /^\[!\w+\]/.test(parts[0].text);
  const required: Precaution[] = [
    ...spans.filter(hidesWikiLink),
    ...(isCallout ? [] : (['standard'] as const)),
  ];
  const plain = write(required);
  if (holds(plain)) return plain;

  // What is tried first is the likeliest to go: a broken address is worse than a tag, and a tag worse than a backslash.
  const optional = new Set<Precaution>([
    'tags',
    'wikiLinks',
    'addresses',
    ...spans.slice(0, MOST_SINGLE_TRIALS),
    ...ESCAPES,
  ]);
  const taken = new Set<Precaution>([...ESCAPES, ...spans]);
  // Some texts can't come back the same, as a formula with both kinds of delimiter in it.
  const best = readBack(schema, write(taken), isLine, references);
  for (const precaution of optional) {
    if (required.includes(precaution)) continue;
    taken.delete(precaution);
    const read = readBack(schema, write(taken), isLine, references);
    if (read === undefined || (read !== meaning && read !== best)) taken.add(precaution);
  }
  return write(taken);
}

/** Between "++" a wiki link reads back as the same text, but the preview makes no link of it. */
function hidesWikiLink({ mark, children }: Span): boolean {
  const holdsPlainText = mark.type.name === 'underline' || Boolean(mark.attrs.color);
  return holdsPlainText && children.some((part) => part.kind === 'text' && /\[\[.+\]\]/.test(part.text));
}

function readBack(schema: Schema, text: string, isLine: boolean, references: References): string | undefined {
  const blocks = isLine ? undefined : parseMarkdown(text, references);
  if (blocks && (blocks.length !== 3 || blocks[0]?.type !== 'paragraph_open')) return undefined;
  const nodes = readInline(schema, blocks ? (blocks[1]?.children ?? []) : parseLine(text, references));
  return nodes.every((node) => node.isInline) ? describe(toLeaves(nodes)) : undefined;
}

/** What must come back: every visible character with its marks, and the line breaks. */
function describe(leaves: readonly Leaf[]): string {
  let description = '';
  let dress = '';
  for (const { kind, text, marks } of leaves) {
    const visible = text.replace(/[\s\u200b]+/g, '');
    if (kind === 'hardBreak') description += '\n';
    if (!visible) continue;
    const own = `\0${kind === 'literal' ? 'text' : kind} ${marks.map(describeMark).join()}\0`;
    description += own === dress ? visible : own + visible;
    dress = own;
  }
  return description;
}

function describeMark(mark: Mark): string {
  return (
    mark.type.name +
    cssColorToHex(textAttribute(mark, 'color')) +
    angleBracketUrl(textAttribute(mark, 'href'))
  );
}
