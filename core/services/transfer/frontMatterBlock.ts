import { holdsFields } from '../../../common/markdown/holdsFields';

interface SplitText {
  /** The lines between the fences. */
  readonly block: string;
  /** What follows the closing fence, without the blank lines below it. */
  readonly rest: string;
}

const FENCE = /^---[^\S\n]*\n/;
const CLOSING_FENCE = /\n---\s*\n/;
/** An entry is a field with all lines that belong to it. */
const NEXT_ENTRY = /\n(?=[^\s#-][^:\n]*:)/;

/** Nothing for a text without front matter: it may begin with a divider. */
export function splitFrontMatter(text: string): SplitText | undefined {
  const opened = text.replace(FENCE, '');
  const closing = opened.length < text.length && !FENCE.test(opened) ? CLOSING_FENCE.exec(opened) : null;
  const block = opened.slice(0, closing?.index);
  if (!closing || !holdsFields(block)) return undefined;
  return { block, rest: opened.slice(closing.index + closing[0].length) };
}

/** The block without the fields of these names. */
export function withoutFields(block: string, names: readonly string[]): string {
  const entries = block.trim().split(NEXT_ENTRY);
  return entries.filter((entry) => !names.includes(keyOf(entry))).join('\n');
}

export function listFieldNames(block: string): string[] {
  return block.trim().split(NEXT_ENTRY).map(keyOf);
}

export function joinFrontMatter(block: string, text: string): string {
  return block ? `---\n${block}\n---\n\n${text}` : text;
}

function keyOf(entry: string): string {
  return /^[^\s#-][^:\n]*(?=:)/.exec(entry)?.[0].trim() ?? '';
}
