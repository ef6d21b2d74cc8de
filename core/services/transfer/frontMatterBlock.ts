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
/** Under these names the sync looks for pictures, too. */
const COVER_NAME = /^(?:cover|thumbnail|banner|image|preview)[ \t]*:/i;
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

/** Templates leave them behind, and a comment alone was about a field that is gone. */
export function saysNothing({ text }: WrittenField): boolean {
  return /^(?:#.*|[^:]*:(?:\s*(?:\[\s*\]|""|''|null|~))?\s*)$/s.test(text);
}

/** Gives each value that can be the path of a cover the one that `change` answers. Quotes around it stay. */
export function changeCovers(text: string, change: (value: string) => string | undefined): string {
  const split = splitFrontMatter(text);
  if (!split) return text;
  const lines = text.slice(0, text.length - split.rest.length).split('\n');
  const changed = lines.map((line) => {
    const [name = ''] = COVER_NAME.exec(line) ?? [];
    const written = line.slice(name.length);
    const value = written.trim().replace(/^(["'])(.*)\1$/, '$2');
    const found = name && value && change(value);
    return found ? name + written.replace(value, () => found) : line;
  });
  return changed.join('\n') + split.rest;
}

export function joinFrontMatter(fields: readonly WrittenField[], text: string): string {
  const lines = fields.map((field) => field.text).filter(Boolean);
  return lines.length > 0 ? `---\n${lines.join('\n')}\n---\n\n${text}` : text;
}
