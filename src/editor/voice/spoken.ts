import type { JSONContent } from '@tiptap/core';
import { imageMarkdown } from '../../markdown/paste/imageMarkdown';

/** A stored recording, or the words in it. Those of a `recording` that the note has belong below it. */
export type Spoken = { readonly path: string } | { readonly text: string; readonly recording?: string };

const NAME = '录音';

export function toMarkdown(spoken: Spoken): string {
  return `${'path' in spoken ? imageMarkdown(NAME, spoken.path) : spoken.text}\n`;
}

export function toRichText(spoken: Spoken): JSONContent[] {
  if ('text' in spoken) return [{ type: 'text', text: spoken.text }];
  return [{ type: 'image', attrs: { src: spoken.path, alt: NAME } }, { type: 'paragraph' }];
}
