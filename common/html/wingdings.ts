import { findAll, type HtmlElement, type HtmlNode, isElement, nodesOf, type Root, styleOf } from './dom';

const IN_WINGDINGS = '[style*="wingdings" i], font[face*="wingdings" i]';

const FONT = /(?:^|;)\s*(?:mso-symbol-)?font-family:\s*["']?([^"';,]+)/i;
/** The boxes and ticks of forms. */
const SIGNS: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  wingdings: { þ: '☑', ý: '☒', x: '☒', o: '☐', q: '☐', '¨': '☐', ü: '✓', û: '✗' },
  'wingdings 2': { R: '☑', Q: '☒', S: '☒', T: '☒', '£': '☐', P: '✓', O: '✗' },
};

/** Web pages have letters for these signs, which only the font draws as such. */
export function showWingdings(root: Root): void {
  for (const element of findAll(root, IN_WINGDINGS)) {
    const signs = SIGNS[findFont(element)];
    if (signs) replaceLetters(element, signs);
  }
}

function replaceLetters(element: HtmlElement, signs: Readonly<Record<string, string>>): void {
  for (const child of nodesOf(element)) {
    if (child.nodeName === '#text') showSigns(child, signs);
    else if (isElement(child) && findFont(child) === '') replaceLetters(child, signs);
  }
}

function showSigns(text: HtmlNode, signs: Readonly<Record<string, string>>): void {
  text.textContent = (text.textContent ?? '').replace(/\S/g, (letter) => signs[letter] ?? letter);
}

/** Empty where an element leaves it to its surroundings. */
function findFont(element: HtmlElement): string {
  const looks = `${styleOf(element)};font-family:${element.getAttribute('face') ?? ''}`;
  return FONT.exec(looks)?.[1]?.trim().toLowerCase() ?? '';
}
