/*
 * Parses a single block for the editor: a fence as it stands, other Markdown after preparation,
 * and front matter, definitions and HTML blocks not at all.
 */
import type { Token } from 'markdown-it';
import { prepareMarkdownForEditor } from '../../../markdown/normalise/prepareMarkdownForEditor';
import { parseMarkdown, type References } from './parser';

const VERBATIM_KINDS = new Set(['front_matter', 'definition', 'html_block']);

/** Nothing for a block in which Markdown means nothing. */
export function parseBlock(kind: string, source: string, references: References): Token[] | undefined {
  if (VERBATIM_KINDS.has(kind)) return undefined;
  return parseMarkdown(kind === 'fence' ? source : prepareMarkdownForEditor(source), references);
}
