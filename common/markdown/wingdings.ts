import type { Markup } from './markup';

interface Styled extends Markup {
  getAttribute(name: string): string | null;
}

/** Selects all that may be set in these fonts. */
export const IN_WINGDINGS = '[style*="wingdings" i], font[face*="wingdings" i]';

const FONT = /(?:^|;)\s*(?:mso-symbol-)?font-family:\s*["']?([^"';,]+)/i;
/** The boxes and ticks of forms. */
const SIGNS: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  wingdings: { þ: '☑', ý: '☒', x: '☒', o: '☐', q: '☐', '¨': '☐', ü: '✓', û: '✗' },
  'wingdings 2': { R: '☑', Q: '☒', S: '☒', T: '☒', '£': '☐', P: '✓', O: '✗' },
};

/** Web pages have letters for these signs, which only the font draws as such. */
export function showWingdings(elements: ArrayLike<Styled>): void {
  for (const element of Array.from(elements)) {
    const signs = SIGNS[findFont(element)];
    if (signs) replaceLetters(element, signs);
  }
}

function replaceLetters(element: Markup, signs: Readonly<Record<string, string>>): void {
  for (const child of Array.from(element.childNodes)) {
    if (child.nodeName === '#text') showSigns(child, signs);
    else if (!isStyled(child) || findFont(child) === '') replaceLetters(child, signs);
  }
}

function showSigns(text: { textContent: string | null }, signs: Readonly<Record<string, string>>): void {
  text.textContent = (text.textContent ?? '').replace(/\S/g, (letter) => signs[letter] ?? letter);
}

function isStyled(node: Markup): node is Styled {
  return 'getAttribute' in node;
}

/** Empty where an element leaves it to its surroundings. */
function findFont(element: Styled): string {
  const looks = `${element.getAttribute('style') ?? ''};font-family:${element.getAttribute('face') ?? ''}`;
  return FONT.exec(looks)?.[1]?.trim().toLowerCase() ?? '';
}
