import { isOwnAddress } from '../addresses';
import { findAll, type HtmlElement, type Maker, type Root } from './dom';
import { findDiagrams, hasOwnLooks, standAlone, toPicture } from './drawings';
import { PLAYERS, readPlayer } from './players';

/** Answers the address of a picture, or nothing for what nobody sees. */
export type Draw = (drawing: HtmlElement) => string | undefined;

/** Stands in for a picture that can't be had. Each way into a note marks its place. */
export const MISSING_PICTURE = 'data:image/none,';

/** Articles that were put together with a layout tool show their posters as the ground of an empty drawing. */
const POSTERS = 'svg[data-lazy-bgimg], svg[style*="background-image"]';
/** What stands in the page itself is a pattern, or waits for the poster. */
const GROUND = /background-image:\s*url\(\s*["']?(?!data:)([^"')\s]+)/;

/** A note shows only pictures and formulas. So a diagram becomes a picture, and what plays becomes a link. */
export function showMedia(root: Root, maker: Maker, draw: Draw): void {
  showPosters(root, maker);
  for (const player of findAll(root, PLAYERS)) showPlayer(player, maker);
  for (const drawing of findDiagrams(root)) {
    const address = draw(drawing);
    if (address) replaceByPicture(drawing, maker, address);
  }
}

/**
 * For a page that isn't shown. What its scripts would have drawn is missing, and without its style sheets some drawings are black: of
 * these the words are kept.
 */
export function drawAlone(serialize: (drawing: HtmlElement) => string): Draw {
  return (drawing) => {
    if (drawing.nodeName === 'CANVAS') return MISSING_PICTURE;
    if (!hasOwnLooks(drawing)) {
      const words = findAll(drawing, 'text, foreignObject').map(({ textContent }) => textContent?.trim());
      drawing.replaceWith(words.filter(Boolean).join(' '));
      return undefined;
    }
    standAlone(drawing);
    try {
      return toPicture(serialize(drawing));
    } catch {
      return MISSING_PICTURE; // HTML allows signs that no drawing may have.
    }
  };
}

function showPosters(root: Root, maker: Maker): void {
  for (const drawing of findAll(root, POSTERS)) {
    const address =
      drawing.getAttribute('data-lazy-bgimg') || GROUND.exec(drawing.getAttribute('style') ?? '')?.[1];
    if (!address) continue;
    findOutermost(drawing).before(createPicture(maker, address));
    for (const name of ['data-lazy-bgimg', 'style']) drawing.removeAttribute(name);
  }
}

/** Drawings can stand within each other, and hold no pictures of the page. */
function findOutermost(drawing: HtmlElement): HtmlElement {
  let outermost = drawing;
  for (let part = drawing.parentElement; part; part = part.parentElement)
    if (part.nodeName.toLowerCase() === 'svg') outermost = part;
  return outermost;
}

/** The recordings of the program's own notes are told by their addresses. */
function showPlayer(player: HtmlElement, maker: Maker): void {
  const played = readPlayer(player);
  if (played && !isOwnAddress(played.address))
    player.replaceWith(linkTo(maker, played.address, played.label));
  else if (!played && player.matches('video, audio[controls]')) {
    replaceByPicture(player, maker, player.getAttribute('poster') || MISSING_PICTURE);
  }
}

function linkTo(maker: Maker, address: string, label: string): HtmlElement {
  const link = maker.createElement('a');
  link.setAttribute('href', address);
  link.append(label);
  const line = maker.createElement('p');
  line.append(link);
  return line;
}

function replaceByPicture(part: HtmlElement, maker: Maker, address: string): void {
  // Many pages draw a diagram in the place of its code.
  const code = part.parentElement;
  const isWhole = code?.nodeName === 'PRE' && code.textContent === part.textContent;
  (isWhole ? code : part).replaceWith(createPicture(maker, address, part.getAttribute('aria-label') ?? ''));
}

function createPicture(maker: Maker, address: string, words = ''): HtmlElement {
  const picture = maker.createElement('img');
  picture.setAttribute('src', address);
  picture.setAttribute('alt', words);
  return picture;
}
