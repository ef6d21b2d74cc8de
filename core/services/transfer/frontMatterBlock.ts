import { holdsFields } from '../../../common/markdown/holdsFields';

/** With all lines that belong to it. What stands before the first one has no name. */
export interface WrittenField {
  readonly name: string;
  readonly text: string;
}

interface SplitText {
  /** The lines between the fences. */
  readonly block: string;
  /** What follows the closing fence, without the blank lines below it. */
  readonly rest: string;
}

const FENCE = /^---[^\S\n]*\n/;
const CLOSING_FENCE = /\n---\s*\n/;
const FIELD_NAME = /^[^\s#-][^:\n]*(?=:)/;

/** Nothing for a text without front matter: it may begin with a divider. */
export function splitFrontMatter(text: string): SplitText | undefined {
  const opened = text.replace(FENCE, '');
  const closing = opened.length < text.length && !FENCE.test(opened) ? CLOSING_FENCE.exec(opened) : null;
  const block = opened.slice(0, closing?.index);
  if (!closing || !holdsFields(block)) return undefined;
  return { block, rest: opened.slice(closing.index + closing[0].length) };
}

export function listFields(block: string): WrittenField[] {
  const fields = block.trim().split(/\n(?=[^\s#-][^:\n]*:)/);
  return fields.map((text) => ({ name: FIELD_NAME.exec(text)?.[0].trim() ?? '', text }));
}

export function joinFrontMatter(fields: readonly WrittenField[], text: string): string {
  const lines = fields.map((field) => field.text).filter(Boolean);
  return lines.length > 0 ? `---\n${lines.join('\n')}\n---\n\n${text}` : text;
}
