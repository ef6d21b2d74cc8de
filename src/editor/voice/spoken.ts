import type { JSONContent } from '@tiptap/core';
import { imageMarkdown } from '../../markdown/paste/imageMarkdown';
import { leaveTable } from '../source/sourceEdits';

/** A stored recording, or the words in it. Those of a `recording` that the note has belong below it. */
export type Spoken = { readonly path: string } | { readonly text: string; readonly recording?: string };

const NAME = '录音';

export function toMarkdown(spoken: Spoken): string {
  return `${'path' in spoken ? imageMarkdown(NAME, spoken.path) : spoken.text}\n`;
}

export function toRichText(spoken: Spoken): JSONContent {
  if ('text' in spoken) return { type: 'paragraph', content: [{ type: 'text', text: spoken.text }] };
  return { type: 'image', attrs: { src: spoken.path, alt: NAME } };
}

interface Insertion {
  readonly at: number;
  readonly text: string;
  /** One writes on behind it. */
  readonly isAtCaret: boolean;
}

/**
 * Where it goes in Markdown: words below their recording, and all else at the caret, as a paragraph of its own that parts no
 * line. The next line would still belong to a list or a table.
 */
export function placeSpoken(content: string, spoken: Spoken, caret = content.length): Insertion {
  const link = 'text' in spoken && spoken.recording ? content.indexOf(`](${spoken.recording})`) : -1;
  const at = findLineEnd(content, leaveTable(content, link < 0 ? caret : link));
  const before = content.slice(0, at);
  const behind = content.slice(at);
  const isAtCaret = link < 0 && /(?:^|\n)[ \t]*$/.test(before);
  const gapBefore = before.trim() && '\n'.repeat(2 - countBreaks(/\n*$/.exec(before)));
  const gapBehind =
    isAtCaret || !behind ? '\n' : behind.trim() && '\n'.repeat(2 - countBreaks(/^\n*/.exec(behind)));
  return { at, text: gapBefore + toMarkdown(spoken).trimEnd() + gapBehind, isAtCaret };
}

const countBreaks = (found: RegExpExecArray | null) => Math.min(2, found?.[0].length ?? 0);

function findLineEnd(text: string, position: number): number {
  const end = text.indexOf('\n', position);
  return end < 0 ? text.length : end;
}
