import { isRecord } from '../../../../common/isRecord';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { numberOf, textOf } from '../../../utils/givenValues';

/** The lists whose items are arguments themselves. In a canvas or in a widget's records, null is content. */
const LISTS_OF_ARGUMENTS = new Set(['edits', 'todos', 'subtasks']);
/** What is looked for in a text, what takes its place, and the tags that a card has noted down: empty is an answer here. */
const MAY_BE_EMPTY = new Set(['find', 'search', 'replace', 'note_tags']);
/** What a call can change in a note. */
const NOTE_FIELDS = new Set(['title', 'content', 'append', 'edits', 'tags', 'category']);

/** For models and other programs. */
export const HOW_TO_CLEAR = '空文本表示不修改，要清空某一项时，单独调用一次，只传这一项';

/**
 * The arguments that say something. Models write null for what they mean to leave out, and some fill in every field: with ""
 * for a text, and with 0 for an id. Taken as values, these would erase a note.
 */
export function withoutBlanks(args: ToolArguments): ToolArguments {
  const given = Object.entries(args).filter(
    ([name, value]) => value !== null && value !== undefined && !isNoId(name, value),
  );
  const said = withoutBlankTexts(given, (name) => NOTE_FIELDS.has(name));
  return Object.fromEntries(
    said.map(([name, value]) => [
      name,
      LISTS_OF_ARGUMENTS.has(name) && Array.isArray(value)
        ? value.map((item) => (isRecord(item) ? withoutBlanks(item) : item))
        : value,
    ]),
  );
}

/** An empty text takes something away only where it is the only change. */
export function withoutBlankTexts<Value>(
  fields: readonly (readonly [string, Value])[],
  isChange = (_name: string) => true,
) {
  const hasOneChange = fields.filter(([name]) => isChange(name)).length === 1;
  return fields.filter(([name, value]) => !isBlank(name, value) || (hasOneChange && isChange(name)));
}

function isBlank(name: string, value: unknown): boolean {
  const isText = name === 'tags' || (typeof value === 'string' && !MAY_BE_EMPTY.has(name));
  return isText && textOf(value).trim() === '';
}

function isNoId(name: string, value: unknown): boolean {
  return /(^|_)id$/.test(name) && numberOf(value) === 0;
}
