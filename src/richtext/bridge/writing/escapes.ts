import { WIKI_LINK } from '../../../../common/markdown/wikiLinks';
import { escapeEntities } from './targets';

/** Characters that are markup only in some company, and are escaped only in a text where they would be. */
const OCCASIONAL = {
  openingBrackets: /\[/,
  closingBrackets: /\]/,
  pairs: /(?<==|^)=|=(?==|$)|(?<=\+|^)\+|\+(?=\+|$)/,
  colors: /@(?=[\w#-]+(?:\([^()]*\))?\{)/,
  braces: /\{/,
  angles: /</,
  addresses: /:(?=\/\/)/,
} as const;

/** A single tilde is no markup, nor is an underscore inside a word. */
const STANDARD = /[\\`*$]|(?<=~|^)~|~(?=~|$)|(?<![\p{L}\p{N}]_*)_|_(?!_*[\p{L}\p{N}])/u;

/** Nothing is read as an escape inside of these, so they are written as they are for as long as that reads back. */
const UNBROKEN = {
  /** That of a callout, which would be a plain quote. */
  tags: /^\[!\w+\]/,
  addresses: /https?:\/\/[\w\-.~:/?#@!$&'()+,;=%]*[\w/=#-]/,
  wikiLinks: new RegExp(WIKI_LINK),
} as const;

export type Escape = keyof typeof OCCASIONAL | keyof typeof UNBROKEN | 'standard';

export const ESCAPES: readonly Escape[] = [
  'tags',
  'wikiLinks',
  'addresses',
  'openingBrackets',
  'angles',
  'braces',
  'colors',
  'pairs',
  'closingBrackets',
  'standard',
];

const patterns = new Map<string, RegExp>();

export function escapeText(text: string, escapes: ReadonlySet<Escape>): string {
  return text.replace(findPattern(escapes), (match, unbroken?: string, htmlLike?: string) => {
    if (unbroken) return match;
    return htmlLike ? escapeHtmlLikeText(match) : `\\${match}`;
  });
}

/** Typed text is never read back as HTML. */
export function escapeHtmlLikeText(text: string): string {
  return escapeEntities(text).replace(/<(?=[a-z/!?])/gi, '&lt;');
}

function findPattern(escapes: ReadonlySet<Escape>): RegExp {
  const key = [...escapes].join();
  const known = patterns.get(key);
  if (known) return known;
  const pick = (table: Partial<Record<Escape, RegExp>>, isOn: boolean) =>
    ESCAPES.flatMap((name) => (escapes.has(name) === isOn && table[name]?.source) || []).join('|') || '(?!)';
  const escaped = pick({ ...OCCASIONAL, standard: STANDARD }, true);
  const pattern = new RegExp(`(${pick(UNBROKEN, false)})|(&#?[a-zA-Z\\d]+;|<[a-zA-Z/!?])|${escaped}`, 'gu');
  patterns.set(key, pattern);
  return pattern;
}

/** Headings, items, quotes, containers; dividers, and the lines that make a heading or a table of the one above. */
const BLOCK_START = /^(?:#{1,6}(?:\s|$)|[-+](?:\s|$)|>|:::|=+\s*$|(?=.*-)[-|:\s]+$)/;

/** For escaped text that begins a line, behind its blanks. */
export function escapeLineStart(text: string): string {
  if (BLOCK_START.test(text)) return `\\${text}`;
  // There `\[` opens a formula.
  return text.replace(/^(\d{1,9})([.)](?:\s|$))/, '$1\\$2').replace(/^\\\[(?!\\\[)/, '&#91;');
}

/** Spells out characters that would be swallowed or changed. */
export function toEntities(text: string): string {
  return text.replace(/[\t\n\r \u00a0\u200b]/g, (blank) =>
    blank === '\u00a0' ? '&nbsp;' : `&#${blank.charCodeAt(0)};`,
  );
}

/** Blanks that must stay at the start of a line although Markdown would take them for indentation. */
export function keepIndent(blanks: string): string {
  return toEntities(blanks.replaceAll(' ', '\u00a0'));
}
