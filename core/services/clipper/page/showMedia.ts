import type { HtmlDocument } from 'jsdom';
import { findDiagrams } from '../../../../common/markdown/drawings';
import { writeFaces } from '../../../../common/markdown/faces';
import { PLAYERS, readPlayer } from '../../../../common/markdown/players';
import { readTexSources } from '../../../../common/markdown/texSources';
import type { HtmlElement } from '../../htmlToMarkdown/dom';
import type { Root } from './parts';

/** Answers the address of a picture, or nothing for what nobody sees. */
export type Draw = (drawing: HtmlElement) => string | undefined;

/** Stands in for a picture that can't be had. Clips and imports mark its place and count it. */
export const MISSING_PICTURE = 'data:image/none,';
/** Marks links to what plays: the extractor would drop them, as it does with other links that stand alone. */
export const PLAYER_LINK = 'data-zezar-player';

/** Articles that were put together with a layout tool show their posters as the ground of an empty drawing. */
const POSTERS = 'svg[data-lazy-bgimg], svg[style*="background-image"]';

/** A note shows only pictures and formulas. So a diagram becomes a picture, and what plays becomes a link. */
export function showMedia(root: Root, document: Pick<HtmlDocument, 'createElement'>, draw: Draw): void {
  const replaceByPicture = (part: HtmlElement, address: string) => {
    const picture = document.createElement('img');
    picture.setAttribute('src', address);
    picture.setAttribute('alt', part.getAttribute('aria-label') ?? '');
    // Many pages draw a diagram in the place of its code.
    const code = part.parentNode;
    (code?.nodeName === 'PRE' && code.textContent === part.textContent ? code : part).replaceWith(picture);
  };
  readTexSources<HtmlElement>(root, (tag) => document.createElement(tag));
  writeFaces(root);
  for (const drawing of Array.from(root.querySelectorAll(POSTERS))) {
    const address = readGround(drawing);
    if (!address) continue;
    const picture = document.createElement('img');
    picture.setAttribute('src', address);
    findOutermost(drawing).before(picture);
  }
  for (const player of Array.from(root.querySelectorAll(PLAYERS))) {
    const played = readPlayer(player);
    if (played) player.replaceWith(linkTo(document, played.address, played.label));
    else if (player.matches('video, audio[controls]')) {
      replaceByPicture(player, player.getAttribute('poster') || MISSING_PICTURE);
    }
  }
  for (const drawing of findDiagrams<HtmlElement>(root)) {
    const address = draw(drawing);
    if (address) replaceByPicture(drawing, address);
  }
}

/** What stands in the page itself is a pattern, or waits for the poster. */
const GROUND = /background-image:\s*url\(\s*["']?(?!data:)([^"')\s]+)/;

function readGround(drawing: HtmlElement): string | undefined {
  return drawing.getAttribute('data-lazy-bgimg') || GROUND.exec(drawing.getAttribute('style') ?? '')?.[1];
}

/** Drawings can stand within each other, and hold no pictures of the page. */
function findOutermost(drawing: HtmlElement): HtmlElement {
  let outermost = drawing;
  for (let part = drawing.parentNode; part; part = part.parentNode)
    if (part.nodeName.toLowerCase() === 'svg') outermost = part;
  return outermost;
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
