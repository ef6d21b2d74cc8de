import { countLetters, HIDDEN } from './pageParts';

interface Drawing {
  readonly nodeName: string;
  readonly textContent: string | null;
  getAttribute(name: string): string | null;
  matches(selector: string): boolean;
  querySelector(selector: string): object | null | undefined;
  querySelectorAll(selector: string): ArrayLike<{ readonly textContent: string | null }>;
}

/** Signs and buttons are no diagrams, and a formula has its text beside it. */
const SIGNS = ':is(a, button, nav, label, mjx-container, [class*="MathJax"]) *';
const SHAPES = 'path, rect, circle, ellipse, line, polyline, polygon, use';
const FEWEST_SHAPES = 20;
const LEAST_PIXELS = 65;

/** The diagrams of a page, which a note shows as pictures. One within another is a part of it. */
export function findDiagrams<Part extends Drawing>(page: {
  querySelectorAll(selector: string): ArrayLike<Part>;
}): Part[] {
  return Array.from(page.querySelectorAll(':is(svg, canvas):not(svg *)')).filter(
    (drawing) => !drawing.matches(HIDDEN) && !drawing.matches(SIGNS) && isDiagram(drawing),
  );
}

/** Drawings in the text of a page. */
export function toPicture(svg: string): string {
  const bytes = Array.from(new TextEncoder().encode(svg), (byte) => String.fromCharCode(byte));
  return `data:image/svg+xml;base64,${btoa(bytes.join(''))}`;
}

/** An icon is small or simple, and a set of them is no picture. */
function isDiagram(drawing: Drawing): boolean {
  const sizes = ['width', 'height'].map((name) => Number.parseFloat(drawing.getAttribute(name) ?? ''));
  if (sizes.some((size) => size < LEAST_PIXELS)) return false;
  if (drawing.nodeName === 'CANVAS') return !/fixed/.test(drawing.getAttribute('style') ?? ''); // a background
  if (drawing.querySelector('symbol')) return false;
  return countLetters(drawing, 'title, desc') > 0 || drawing.querySelectorAll(SHAPES).length >= FEWEST_SHAPES;
}
