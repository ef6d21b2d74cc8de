import { changeAroundAddresses } from './bareAddresses';
import type { ParseBlocks } from './createBlockParser';
import { escapeWords, holdsMarkdown } from './escapeWords';
import type { ProtectCodeAndMath } from './protectCodeAndMath';

interface Tools {
  readonly parseBlocks: ParseBlocks;
  readonly protect: ProtectCodeAndMath;
}

interface Typed {
  readonly text: string;
  /** Makes the note's text of what the box holds by then. */
  readonly write: (text: string) => string;
}

/** Their lines have indents of their own. */
const BLOCKS = /^(?:(?:bullet|ordered)_list_open|fence|zezar_math_block)$/;
/** An address that was typed, and became a link to itself. */
const OWN_LINK = /\[([^[\]\s]+)\]\(<?(?:mailto:)?\1\/?>?\)/g;
/** Stands for a blank of an indent, which would make code of its paragraph. */
const BLANK = '\uf8ff';
/** Stands for one that opens no formula. */
const DOLLAR = '\uf8fe';

/** Between the Markdown of notes and todos, and the boxes and programs that know only plain text. */
export class TypedText {
  constructor(private readonly tools: Tools) {}

  /**
   * What was typed into a plain box, as a note that reads the same: with paths such as `\\server\folder`, indented paragraphs
   * and signs such as `2*3*4`. Lists, code, formulas and words between marks are Markdown there, too.
   */
  readonly toMarkdown = (text: string): string => {
    const write = (words: string) => (holdsMarkdown(words) ? escapeBesideMarks(words) : escapeWords(words));
    return this.tools.protect(this.keepLines(text), write).replaceAll(BLANK, '&nbsp;');
  };

  /** The text of a note for a plain box. One that can't have been typed there is shown as its Markdown. */
  readonly fromMarkdown = (markdown: string): Typed => {
    const text = this.withoutEscapes(markdown);
    const compared = (written: string) => this.tools.protect(written, withoutChoice);
    const isTyped = compared(this.toMarkdown(text)) === compared(spellOut(markdown));
    return isTyped ? { text, write: this.toMarkdown } : { text: markdown, write: (words) => words };
  };

  /** For a text that is only read. */
  readonly withoutEscapes = (markdown: string): string => {
    if (!/\\|&|\]\(/.test(markdown)) return markdown;
    return this.tools.protect(markdown.replaceAll('&nbsp;', BLANK), unescapeWords).replaceAll(BLANK, ' ');
  };

  private keepLines(text: string): string {
    const inBlocks = new Set<number>();
    const underlines = new Set<number>();
    for (const { type, map, markup } of this.tools.parseBlocks(text)) {
      if (map && BLOCKS.test(type)) for (let line = map[0]; line < map[1]; line++) inBlocks.add(line);
      if (map && type === 'heading_open' && markup === '-') underlines.add(map[1] - 1);
    }
    const keep = (line: string, index: number) => {
      if (inBlocks.has(index)) return line;
      // A line of dashes parts texts, and makes no heading of the one above.
      if (underlines.has(index)) return `\n${line}`;
      return line.replace(/^(?:\t| {2})[ \t]*(?=\S)/, (blanks) =>
        BLANK.repeat(blanks.replaceAll('\t', '    ').length),
      );
    };
    return text.split('\n').map(keep).join('\n');
  }
}

/** What is meant as a mark in no Markdown: backslashes, stars between numbers, and the brackets of an address, which would go. */
function escapeBesideMarks(text: string): string {
  return changeAroundAddresses(text, (part) =>
    part.replace(/\\(?=[!-/:-@[-`{-~]|$)|(?<=\d)\*(?=\d)|<(?=[\w.+-]+@)/gm, '\\$&'),
  );
}

/** Of a text without code and formulas. */
export function unescapeWords(words: string): string {
  return spellOut(words).replace(/\\([!-/:-@[-`{-~])/g, '$1');
}

/** As it is written in a plain box. */
function spellOut(words: string): string {
  return words
    .replace(OWN_LINK, '$1')
    .replace(/&(?:lt|amp);/g, (entity) => `\\${entity === '&lt;' ? '<' : '&'}`)
    .replaceAll('&gt;', '>');
}

/** Some signs read the same with and without a backslash, and the editors of texts differ there. */
function withoutChoice(words: string): string {
  return words
    .replace(/\\+(?![!-/:-@[-`{-~])/g, (signs) => '\\'.repeat(Math.ceil(signs.length / 2)))
    .replace(/\\?\$/g, DOLLAR)
    .replace(/\\(?=<(?![a-z/!?]))|(?<=\S\s)\\(?=\*\s)|(?<!~)\\(?=~(?!\\?~))|(?<!\[[ x])\\(?=\](?!\())/gi, '');
}
