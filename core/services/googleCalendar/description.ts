import type { TodoRecord } from '../../../common/types/todos/todo';

// An event has no place for flags and tags, so they stand in the first line of its description.

type Described = Pick<TodoRecord, 'description' | 'is_important' | 'is_urgent' | 'tags'>;

const IMPORTANT = '[重要]';
const URGENT = '[紧急]';
/** Sticky: only those that follow each other from the very beginning. */
const TOKENS = /\[(?:重要|紧急|标签:([^\]]+))\]/gy;

/** Google's editor may put the whole text into elements. */
const BEFORE_TOKENS = /^(?:<[a-z][^<>]*>\s*)+(?=\[(?:重要|紧急|标签:))/i;
const HTML = /<(?:br|p|div|span|a|b|strong|i|em|u|[uo]l|html-blob)(?:\s[^<>]*)?\/?>/i;
/** The way from a todo back to its note stands there as the todo has it. */
const ITEM_LINK = /\[([^[\]<>]*)\]\((app:\/\/[^\s()<>"]+)\)/g;

export function encodeDescription({ description, is_important, is_urgent, tags }: Described): string {
  const tokens = [is_important && IMPORTANT, is_urgent && URGENT, tags?.trim() && `[标签:${tags}]`];
  return [tokens.filter(Boolean).join(''), description?.trim() && description].filter(Boolean).join('\n');
}

/** `toMarkdown` reads the HTML that Google's own editor writes. */
export function decodeDescription(written = '', toMarkdown: (html: string) => string = String): Described {
  const text = written.replace(BEFORE_TOKENS, '');
  const matches = [...text.matchAll(TOKENS)];
  const tokens = matches.map(([token]) => token);
  return {
    description: readText(text.slice(tokens.join('').length), toMarkdown).trim(),
    is_important: tokens.includes(IMPORTANT) ? 1 : 0,
    is_urgent: tokens.includes(URGENT) ? 1 : 0,
    tags: matches.find(([, tags]) => tags)?.[1] ?? '',
  };
}

function readText(text: string, toMarkdown: (html: string) => string): string {
  if (!HTML.test(text)) return text;
  const html = text
    .replace(ITEM_LINK, '<a href="$2">$1</a>')
    // What was plain before it was edited there keeps its line breaks.
    .replace(/(?<!>)\n|\n(?!\s*<)/g, '<br>');
  return toMarkdown(html);
}
