import { protectCodeAndMath } from '../normalise/protectCodeAndMath';
import { parseBlocks } from '../parseBlocks';
import { escapeWords, holdsMarkdown } from '../paste/html/escapeWords';

/** Their lines have indents of their own. */
const BLOCKS = /^(?:(?:bullet|ordered)_list_open|fence|zezar_math_block)$/;
/** Stands for a blank of an indent, which would make code of its paragraph. */
const BLANK = '\uf8ff';

/**
 * What was typed into a plain box, as a note that reads the same: with paths such as `\\server\folder`, indented paragraphs and
 * signs such as `2*3*4`. Lists, code, formulas and words between marks are Markdown there, too.
 */
export function typedToMarkdown(text: string): string {
  const write = (words: string) => (holdsMarkdown(words) ? escapeBackslashes(words) : escapeWords(words));
  return protectCodeAndMath(keepIndents(text), write).replaceAll(BLANK, '&nbsp;');
}

interface Typed {
  readonly text: string;
  /** Makes the note's text of what the box holds by then. */
  readonly write: (text: string) => string;
}

/** The text of a note for a plain box. One that can't have been typed there is shown as its Markdown. */
export function markdownToTyped(markdown: string): Typed {
  const read = (words: string) => words.replace(/\\([!-/:-@[-`{-~])/g, '$1');
  const text = protectCodeAndMath(markdown.replaceAll('&nbsp;', BLANK), read).replaceAll(BLANK, ' ');
  const isTyped = typedToMarkdown(text) === markdown;
  return isTyped ? { text, write: typedToMarkdown } : { text: markdown, write: (words) => words };
}

function escapeBackslashes(text: string): string {
  return text.replace(/\\(?=[!-/:-@[-`{-~]|$)/gm, '\\\\');
}

function keepIndents(text: string): string {
  const inBlocks = new Set<number>();
  for (const { type, map } of parseBlocks(text)) {
    if (map && BLOCKS.test(type)) for (let line = map[0]; line < map[1]; line++) inBlocks.add(line);
  }
  const keep = (line: string, index: number) =>
    inBlocks.has(index)
      ? line
      : line.replace(/^[ \t]{2,}(?=\S)/, (blanks) => BLANK.repeat(blanks.replaceAll('\t', '    ').length));
  return text.split('\n').map(keep).join('\n');
}
