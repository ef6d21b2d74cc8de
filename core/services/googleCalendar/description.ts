import type { TodoRecord } from '../../../common/types/todos/todo';

// An event has no place for flags and tags, so they stand in the first line of its description.

type Described = Pick<TodoRecord, 'description' | 'is_important' | 'is_urgent' | 'tags'>;

const IMPORTANT = '[重要]';
const URGENT = '[紧急]';
/** Sticky: only those that follow each other from the very beginning. */
const TOKENS = /\[(?:重要|紧急|标签:([^\]]+))\]/gy;

export function encodeDescription({ description, is_important, is_urgent, tags }: Described): string {
  const tokens = [is_important && IMPORTANT, is_urgent && URGENT, tags?.trim() && `[标签:${tags}]`];
  return [tokens.filter(Boolean).join(''), description?.trim() && description].filter(Boolean).join('\n');
}

export function decodeDescription(text = ''): Described {
  const matches = [...text.matchAll(TOKENS)];
  const tokens = matches.map(([token]) => token);
  return {
    description: text.slice(tokens.join('').length).trim(),
    is_important: tokens.includes(IMPORTANT) ? 1 : 0,
    is_urgent: tokens.includes(URGENT) ? 1 : 0,
    tags: matches.find(([, tags]) => tags)?.[1] ?? '',
  };
}
