/*
 * Finds out which HTML tags in a line stand for a mark. The tokens are gone through once, with a
 * stack of openers for each tag name, and a closing tag takes the latest opener of its name. If
 * that opener has a mark, both tokens are entered with the same one, so that a reader can begin it
 * at the first and end it at the second.
 */
import type { Mark, Schema } from '@tiptap/pm/model';
import type { Token } from 'markdown-it';

const MARKS_OF_TAGS: ReadonlyMap<string, string> = new Map([
  ['strong', 'bold'],
  ['b', 'bold'],
  ['em', 'italic'],
  ['i', 'italic'],
  ['s', 'strike'],
  ['del', 'strike'],
  ['u', 'underline'],
  ['mark', 'highlight'],
]);
const TAG = /^<(\/?)([a-z][\w-]*)(\s.*)?>$/is;
const TEXT_COLOR = /^style=(["'])\s*color:\s*([\w#(),.%/ -]+?)\s*;?\s*\1$/i;
const HIGHLIGHT_COLOR = /^data-color="([\w#(),.%/ -]+)"(?: style="background-color:[^";]*")?$/i;

/**
 * The opening and closing tags of a line that stand for a mark, each with that mark. A tag without its partner, or with
 * attributes that the mark can't keep, is not among them.
 */
export function findMarkTags(schema: Schema, tokens: readonly Token[]): ReadonlyMap<Token, Mark> {
  const found = new Map<Token, Mark>();
  const open = new Map<string, { index: number; token: Token; mark: Mark | undefined }[]>();
  for (const [index, token] of tokens.entries()) {
    const [, slash, name, attributes = ''] = (token.type === 'html_inline' && TAG.exec(token.content)) || [];
    if (!name) continue;
    const tag = name.toLowerCase();
    const openers = open.get(tag) ?? [];
    open.set(tag, openers);
    if (!slash) {
      // An opener without a mark is stacked too. Otherwise the end of an inner `<span class="x">`
      // would be taken for that of a coloured span around it.
      openers.push({ index, token, mark: readMark(schema, tag, attributes.trim()) });
      continue;
    }
    const opener = openers.pop();
    // At least one token must stand between the two, so an empty pair such as `<b></b>` is left
    // out.
    if (opener?.mark && opener.index + 1 < index)
      found.set(opener.token, opener.mark).set(token, opener.mark);
  }
  return found;
}

export function markOfTag(schema: Schema, tag: string): Mark | undefined {
  const name = MARKS_OF_TAGS.get(tag);
  return name ? schema.mark(name) : undefined;
}

function readMark(schema: Schema, tag: string, attributes: string): Mark | undefined {
  if (attributes === '') return markOfTag(schema, tag);
  const textColor = tag === 'span' && TEXT_COLOR.exec(attributes)?.[2];
  if (textColor) return schema.mark('textColor', { color: textColor });
  const color = tag === 'mark' && HIGHLIGHT_COLOR.exec(attributes)?.[1];
  return color ? schema.mark('highlight', { color }) : undefined;
}
