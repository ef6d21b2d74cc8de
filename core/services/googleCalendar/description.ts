import { keepTags } from '../../../common/markdown/htmlTags';
import type { TodoRecord } from '../../../common/types/todos/todo';

// An event has no place for flags and tags, so they stand in the first line of its description.

type Described = Pick<TodoRecord, 'description' | 'is_important' | 'is_urgent' | 'tags'>;

const IMPORTANT = '[重要]';
const URGENT = '[紧急]';
/** Sticky: only those that follow each other from the very beginning. */
const TOKENS = /\[(?:重要|紧急|标签:([^\]]+))\]/gy;

/** Google's editor may put the whole text into elements. */
const BEFORE_TOKENS = /^(?:<[a-z][^<>]*>\s*)+(?=\[(?:重要|紧急|标签:))/i;
const HTML =
  /<(?:br|p|div|span|a|b|strong|i|em|u|[uo]l|html-blob)(?:\s[^<>]*)?\/?>|&(?:amp|lt|gt|quot|nbsp|#39);/i;
/** The way from a todo back to its note stands there as the todo has it. */
const ITEM_LINK = /\[([^[\]<>]*)\]\((app:\/\/[^\s()<>"]+)\)/g;

export function encodeDescription({ description, is_important, is_urgent, tags }: Described): string {
  const tokens = [is_important && IMPORTANT, is_urgent && URGENT, tags?.trim() && `[标签:${tags}]`];
  return [tokens.filter(Boolean).join(''), description?.trim() && description].filter(Boolean).join('\n');
}

/** `read` makes Markdown of the words, which can be HTML. */
export function decodeDescription(written = '', read: (text: string) => string = String): Described {
  const text = written.replace(BEFORE_TOKENS, '');
  const matches = [...text.matchAll(TOKENS)];
  const tokens = matches.map(([token]) => token);
  return {
    description: read(text.slice(tokens.join('').length).trim()).trim(),
    is_important: tokens.includes(IMPORTANT) ? 1 : 0,
    is_urgent: tokens.includes(URGENT) ? 1 : 0,
    tags: matches.find(([, tags]) => tags)?.[1] ?? '',
  };
}

/** As Google's own editor writes it. Nothing for plain text. */
export function findHtml(text: string): string | undefined {
  if (!HTML.test(text)) return undefined;
  return (
    keepTags(text)
      .replace(ITEM_LINK, '<a href="$2">$1</a>')
      // What was plain before it was edited there keeps its line breaks.
      .replace(/(?<!>)\n|\n(?!\s*<)/g, '<br>')
  );
}
