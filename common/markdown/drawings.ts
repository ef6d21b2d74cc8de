import { countLetters, HIDDEN } from './pageParts';

interface Drawing {
  readonly nodeName: string;
  readonly textContent: string | null;
  getAttribute(name: string): string | null;
  matches(selector: string): boolean;
  querySelectorAll(selector: string): ArrayLike<{ readonly textContent: string | null }>;
}

/** Signs and buttons are no diagrams, and a formula has its text beside it. */
const SIGNS = ':is(a, button, nav, label, mjx-container, [class*="MathJax"]) *';
/** A set of icons shows none by itself, and charts have some for their parts. */
const SHAPES = ':is(path, rect, circle, ellipse, line, polyline, polygon, use):not(symbol *)';
const FEWEST_SHAPES = 20;
export const LEAST_PIXELS = 65;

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

/** An icon is small or simple. */
function isDiagram(drawing: Drawing): boolean {
  if (readSizes(drawing).some((size) => size < LEAST_PIXELS)) return false;
  if (drawing.nodeName === 'CANVAS') return !/fixed/.test(drawing.getAttribute('style') ?? ''); // a background
  return (
    countLetters(drawing, 'title, desc, symbol') > 0 ||
    drawing.querySelectorAll(SHAPES).length >= FEWEST_SHAPES
  );
}

/** Where only the style sheet of the page has them, those of its grid tell an icon as well. */
function readSizes(drawing: Drawing): number[] {
  const grid =
    drawing
      .getAttribute('viewBox')
      ?.trim()
      .split(/[\s,]+/) ?? [];
  return ['width', 'height'].map((name, index) => {
    const size = drawing.getAttribute(name);
    return Number.parseFloat((size && !size.includes('%') ? size : grid[index + 2]) ?? '');
  });
}
