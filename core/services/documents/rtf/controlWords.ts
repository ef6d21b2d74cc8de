/** The groups of these words hold no text. */
export const RTF_SKIP: ReadonlySet<string> = new Set(
  `fonttbl colortbl stylesheet info xmlnstbl listtable listoverridetable rsidtbl generator themedata
  colorschememapping datastore latentstyles fldinst bkmkstart bkmkend filetbl revtbl pgdsctbl shprslt
  nonshppict xe tc`.split(/\s+/),
);

export type Aside = 'comments' | 'headers' | 'footers';

/** The groups of these words hold a text of their own. */
export const ASIDES: ReadonlyMap<string, Aside> = new Map([
  ['annotation', 'comments'],
  ['header', 'headers'],
  ['headerl', 'headers'],
  ['headerr', 'headers'],
  ['headerf', 'headers'],
  ['footer', 'footers'],
  ['footerl', 'footers'],
  ['footerr', 'footers'],
  ['footerf', 'footers'],
]);

/** The `\fcharset` of a font whose letters are signs of its own. */
export const SYMBOL_CHARSET = 2;

/** By the `\fcharset` of a font. Those that are missing say nothing about its bytes. */
export const CHARSETS: ReadonlyMap<number, string> = new Map([
  [SYMBOL_CHARSET, 'windows-1252'],
  [128, 'shift_jis'],
  [129, 'euc-kr'],
  [134, 'gb18030'],
  [136, 'big5'],
  [161, 'windows-1253'],
  [162, 'windows-1254'],
  [163, 'windows-1258'],
  [177, 'windows-1255'],
  [178, 'windows-1256'],
  [186, 'windows-1257'],
  [204, 'windows-1251'],
  [222, 'windows-874'],
  [238, 'windows-1250'],
]);

/** Control words and symbols that stand for a character. */
export const CHARACTERS: ReadonlyMap<string, string> = new Map([
  ...['par', 'line', 'row', 'sect', 'page', '\n', '\r'].map((word) => [word, '\n'] as const),
  ['tab', '\t'],
  ['cell', '\t'],
  ['nestcell', '\t'],
  ['\\', '\\'],
  ['{', '{'],
  ['}', '}'],
  ['~', '\u00a0'],
  ['_', '\u2011'],
  ['lquote', '‘'],
  ['rquote', '’'],
  ['ldblquote', '“'],
  ['rdblquote', '”'],
  ['bullet', '•'],
  ['endash', '–'],
  ['emdash', '—'],
]);
