import type { Fragment } from '@tiptap/pm/model';
import { DocumentWriter } from './keeping/DocumentWriter';
import type { Source } from './reading/readSource';

const NO_SOURCE: Source = { blocks: [], end: { text: '', emptyParagraphs: 0 }, references: {}, nodes: [] };

/** Blocks as stored Markdown, each in its written form. */
export function writeMarkdown(blocks: Fragment): string {
  return new DocumentWriter(NO_SOURCE).write(blocks.content);
}
