import { resolveHighlightColor, resolveTextColor } from './colors';
import type { ParseBlocks } from './createBlockParser';
import { exportTable } from './exportTable';
import { LOOK_NAMES, LOOKS, type LookName, replaceLooks } from './looks';
import { escapeInline } from './plainText';
import type { ProtectCodeAndMath } from './protectCodeAndMath';
import { TABLE_BLOCK_START } from './tableBlocks';
import { showTables } from './tableBlocksToHtml';
import { withoutFrontMatter } from './withoutFrontMatter';

interface Tools {
  readonly parseBlocks: ParseBlocks;
  readonly protect: ProtectCodeAndMath;
}

/** Made as the rich-text editor reads them. */
const TAGS: Readonly<Record<LookName, (words: string, color: string) => string>> = {
  underline: (words) => `<u>${words}</u>`,
  // On what CSS calls blue, nobody could read the words.
  highlight: (words, color) =>
    `<mark data-color="${color}" style="background-color:${resolveHighlightColor(color, resolveTextColor(color))}">${words}</mark>`,
  color: colorWords,
  shortColor: colorWords,
};

/** As in "优点++，缺点--，效率++": the text goes on behind the pluses. */
const GOES_ON = /^\+?(?:\s+\S|[，。、；：！？,;!?])/;
/** As in "从AA++降到A++": behind a Latin word, up to another one. */
const LAST_WORD = /[^a-z\d][a-z\d]+$/i;
const LINK = /\[\[|\]\(/;

function colorWords(words: string, color: string): string {
  return `<span style="color:${resolveTextColor(color)}">${words}</span>`;
}

/**
 * A note's text for other programs. They know neither its table blocks nor the looks that only a note has, but HTML. The note that comes back
 * shows both again.
 */
export function exportMarkdown(markdown: string, { parseBlocks, protect }: Tools): string {
  const hasTables = markdown.includes(TABLE_BLOCK_START);
  if (!hasTables && LOOK_NAMES.every((name) => markdown.search(LOOKS[name].closer) < 0)) return markdown;
  const text = withoutFrontMatter(markdown);
  const fields = markdown.slice(0, markdown.length - text.length);
  return (
    fields +
    protect(text, (visible, findBlock) => showLooks(showTables(visible, findBlock, exportTable), parseBlocks))
  );
}

/** Marks find each other within a paragraph, a heading or a cell. */
function showLooks(text: string, parseBlocks: ParseBlocks): string {
  const lines = text.split('\n');
  for (const { type, map } of parseBlocks(text)) {
    if (!map || (type !== 'inline' && type !== 'tr_open')) continue;
    const [start, end] = map;
    const block = lines.slice(start, end).join('\n');
    const parts = type === 'inline' ? [block] : block.split(/(?<!\\)\|/);
    const written = parts.map(tagLooks).join('|').split('\n');
    for (const [at, line] of written.entries()) lines[start + at] = line;
  }
  return lines.join('\n');
}

function tagLooks(text: string): string {
  return replaceLooks(text, LOOK_NAMES, (name, words, color, before) => {
    const isLeft = name === 'underline' && mayBePluses(words, before);
    return isLeft || LINK.test(words) ? undefined : TAGS[name](asWords(words), color);
  });
}

/** A note shows these underlined, too. Here the pluses would be gone for good. */
function mayBePluses(words: string, before: string): boolean {
  return GOES_ON.test(words) || (/[a-z\d]/i.test(before) && LAST_WORD.test(words));
}

/** Between the marks of a note all signs are words, but in a table the bar is escaped even there. */
function asWords(text: string): string {
  return text.split('\\|').map(escapeInline).join('\\|');
}
