import type { HtmlDocument } from 'jsdom';
import { PLAYERS, readPlayer } from '../../../../common/markdown/players';
import type { HtmlElement } from '../../htmlToMarkdown/dom';
import { countLetters, HIDDEN, type Root } from './parts';

/** Answers the address of a picture, or nothing for what nobody sees. */
export type Draw = (drawing: HtmlElement) => string | undefined;

/** Stands in for a picture that can't be had. Clips and imports mark its place and count it. */
export const MISSING_PICTURE = 'data:image/none,';
/** Marks links to what plays: the extractor would drop them, as it does with other links that stand alone. */
export const PLAYER_LINK = 'data-zezar-player';

/** Signs and buttons are no diagrams, and a formula has its text beside it. */
const SIGNS = ':is(a, button, nav, label, mjx-container, [class*="MathJax"]) *';
const SHAPES = 'path, rect, circle, ellipse, line, polyline, polygon, use';
const FEWEST_SHAPES = 20;
const LEAST_PIXELS = 65;
/** A note shows only pictures. So a diagram becomes one, and what plays becomes a link. */
export function showMedia(root: Root, document: Pick<HtmlDocument, 'createElement'>, draw: Draw): void {
  const replaceByPicture = (part: HtmlElement, address: string) => {
    const picture = document.createElement('img');
    picture.setAttribute('src', address);
    picture.setAttribute('alt', part.getAttribute('aria-label') ?? '');
    part.replaceWith(picture);
  };
  for (const player of Array.from(root.querySelectorAll(PLAYERS))) {
    const played = readPlayer(player);
    if (played) player.replaceWith(linkTo(document, played.address, played.label));
    else if (player.matches('video, audio[controls]')) {
      replaceByPicture(player, player.getAttribute('poster') || MISSING_PICTURE);
    }
  }
  // One within another is a part of it.
  for (const drawing of Array.from(root.querySelectorAll(':is(svg, canvas):not(svg *)'))) {
    if (drawing.matches(HIDDEN) || drawing.matches(SIGNS) || !isDiagram(drawing)) continue;
    const address = draw(drawing);
    if (address) replaceByPicture(drawing, address);
  }
}

/** Drawings in the text of a page. */
export function toPicture(svg: string): string {
  const bytes = Array.from(new TextEncoder().encode(svg), (byte) => String.fromCharCode(byte));
  return `data:image/svg+xml;base64,${btoa(bytes.join(''))}`;
}

function linkTo(document: Pick<HtmlDocument, 'createElement'>, address: string, label: string): HtmlElement {
  const link = document.createElement('a');
  link.setAttribute('href', address);
  link.append(label);
  const line = document.createElement('p');
  line.setAttribute(PLAYER_LINK, '');
  line.append(link);
  return line;
}

/** An icon is small or simple, and a set of them is no picture. */
function isDiagram(drawing: HtmlElement): boolean {
  const sizes = ['width', 'height'].map((name) => Number.parseFloat(drawing.getAttribute(name) ?? ''));
  if (sizes.some((size) => size < LEAST_PIXELS)) return false;
  if (drawing.nodeName === 'CANVAS') return !/fixed/.test(drawing.getAttribute('style') ?? ''); // a background
  if (drawing.querySelector('symbol')) return false;
  return countLetters(drawing, 'title, desc') > 0 || drawing.querySelectorAll(SHAPES).length >= FEWEST_SHAPES;
}
