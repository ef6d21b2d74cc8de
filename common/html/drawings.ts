import { findAll, type HtmlElement, type Root, styleOf } from './dom';
import { countLetters, HIDDEN } from './pageParts';

/** Signs and buttons are no diagrams, and a formula has its text beside it. */
const SIGNS = ':is(a, button, nav, label, mjx-container, [class*="MathJax"]) *';
/** A set of icons shows none by itself, and charts have some for their parts. */
const SHAPES = ':is(path, rect, circle, ellipse, line, polyline, polygon, use):not(symbol *)';
const FEWEST_SHAPES = 20;
const LEAST_PIXELS = 65;
/** Charts of a single row are low. */
export const LEAST_WITH_WORDS = 40;
const UNITS: Readonly<Record<string, number>> = { pt: 4 / 3, in: 96, mm: 3.8, cm: 38, em: 16, rem: 16 };
/** What may be filled. A line of text and what is only referred to need no colours of their own. */
const FILLABLE =
  ':is(rect, circle, ellipse, polygon, path[class]):not(:is(defs, marker, clipPath, mask, pattern) *)';
const FILLED = ':is([fill], [style*="fill"], :is([fill], [style*="fill"]) *)';
const OWN_GROUND = /background(?:-color)?:\s*(?!transparent|none|rgba\(0, 0, 0, 0\))/i;
const ATTRIBUTE = /^(?:xml(?:ns)?:)?[a-z_][\w.-]*$/i;

/** The diagrams of a page, which a note shows as pictures. One within another is a part of it. */
export function findDiagrams(root: Root): HtmlElement[] {
  return findAll(root, ':is(svg, canvas):not(svg *)').filter(
    (drawing) => !drawing.matches(HIDDEN) && !drawing.matches(SIGNS) && isDiagram(drawing),
  );
}

/** Drawings in the text of a page. */
export function toPicture(svg: string): string {
  const bytes = Array.from(new TextEncoder().encode(svg), (byte) => String.fromCharCode(byte));
  return `data:image/svg+xml;base64,${btoa(bytes.join(''))}`;
}

/** An icon is small or simple. */
function isDiagram(drawing: HtmlElement): boolean {
  if (drawing.nodeName === 'CANVAS' && /fixed/.test(styleOf(drawing))) return false; // a background
  const hasWords = countLetters(drawing, 'title, desc, symbol') > 0;
  if (readSizes(drawing).some((size) => size < (hasWords ? LEAST_WITH_WORDS : LEAST_PIXELS))) return false;
  if (drawing.nodeName === 'CANVAS') return true;
  return hasWords || drawing.querySelectorAll(SHAPES).length >= FEWEST_SHAPES;
}

/** In pixels. Where only the style sheet of the page has them, those of its grid tell an icon as well. */
function readSizes(drawing: HtmlElement): number[] {
  const grid =
    drawing
      .getAttribute('viewBox')
      ?.trim()
      .split(/[\s,]+/) ?? [];
  return ['width', 'height'].map((name, index) => {
    const size = drawing.getAttribute(name);
    const given = (size && !size.includes('%') ? size : grid[index + 2]) ?? '';
    return Number.parseFloat(given) * (UNITS[given.replace(/[\d.\s]+/g, '')] ?? 1);
  });
}

/**
 * Makes a drawing ready to stand alone: with the ground that its page has, since a note can be dark, and without attributes that only
 * the page knows and no picture may have, such as `@click`.
 */
export function standAlone(drawing: HtmlElement, ground = 'white'): void {
  for (const part of [drawing, ...findAll(drawing, '*')]) {
    for (const { name, value } of Array.from(part.attributes)) {
      if (name === 'xlink:href' && !part.hasAttribute('href')) part.setAttribute('href', value);
      if (!ATTRIBUTE.test(name)) part.removeAttribute(name);
    }
  }
  const style = styleOf(drawing);
  if (!OWN_GROUND.test(style)) drawing.setAttribute('style', `${style};background:${ground}`);
}

/** Without the style sheets of their page, other drawings are black. */
export function hasOwnLooks(drawing: HtmlElement): boolean {
  if (drawing.querySelector('style')) return true;
  const colours = `fill=${drawing.getAttribute('fill')} ${styleOf(drawing)} ${drawing.innerHTML}`;
  if (/fill["'\s:=]+var\(--[\w-]+\)/.test(colours)) return false;
  return findAll(drawing, FILLABLE).every((shape) => shape.matches(FILLED));
}
