/**
 * The boxes of forms in Wingdings, as Unicode has them and as older files do. Few fonts show either, and then a tick reads
 * as none.
 */
const BOXES = [
  { shown: '☑', written: /[🗹\uf0fe]/gu },
  { shown: '☒', written: /[🗵🗷\uf0fd]/gu },
  { shown: '☐', written: /[🞎🞏🞐\uf0a8\uf06f]/gu },
  { shown: '✗', written: /🗶/gu },
  { shown: '→', written: /[🡪🡺]/gu },
] as const;

export function showBoxes(text: string): string {
  return BOXES.reduce((changed, { shown, written }) => changed.replace(written, shown), text);
}

/** Of the fonts Symbol and Wingdings, and the letters in whose place they stand there. */
const [SIGNS, LETTERS] = ['αβγδελμπσΔΩ≤≥±×÷°∞≠≈√•✓✗→→→↓⇒☺', 'abgdelmpsDW£³±´¸°¥¹»Ö·üûàè®¯ÞJ'];

/** The dots before the items of a list, of which "l" would be a "λ" elsewhere. */
const BULLET = /^[\uf06c\uf06e\uf075\uf076\uf0a7\uf0b7\uf0d8](?=\s+[^\s=<>])/gm;

/** Slides, older Word files, RTF and OpenDocument keep such signs where no other font has any. */
export function showSigns(text: string): string {
  const letterOf = (sign: string) => String.fromCharCode(sign.charCodeAt(0) - 0xf000);
  return showBoxes(text.replace(BULLET, '•')).replace(
    /[\uf020-\uf0ff]/g,
    (sign) => SIGNS[LETTERS.indexOf(letterOf(sign))] ?? sign,
  );
}
