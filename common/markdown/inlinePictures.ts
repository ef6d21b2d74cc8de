/** The name of a picture, with brackets in it that are escaped or come in pairs. The lengths keep hostile text from taking minutes. */
const BEFORE = String.raw`!\[(?:\\.|[^[\]\\\n]|\[[^[\]\n]{0,200}\]){0,1000}\]\(\s{0,9}`;
const IN_ANGLES = String.raw`(?<=<data:image\/)[^<>\n]+(?=>)`;
const BARE = String.raw`[^\s()<>]+(?:\([^\s()<>]*\)[^\s()<>]*)*`;

/**
 * The target of a picture that a Markdown text carries in itself, and in the first group its address without the angle brackets. A
 * title can follow. The search is for the address, since a text has many brackets.
 */
export const INLINE_PICTURE = new RegExp(
  String.raw`<?(data:image\/(?<=${BEFORE}<?data:image\/)(?:${IN_ANGLES}|${BARE}))>?(?=\s*\)|\s+["'(])`,
  'gi',
);
