import { classOf, findAll, type Root } from './dom';

const FACE = /emoji|emote|emoticon|emotion|expression|sticker|smil(?:ey|ie)|\/\/face\./;
/** The face itself, as it was typed, or its name as in "[doge]" and ":smile:". */
const TEXT =
  /^(?:\[[^[\]]{1,10}\]|[:;]\S{1,30}|[8=]-?[()DOP|]|(?=\P{ASCII})[\p{Emoji}\p{Emoji_Component}]{1,12})$/u;

/** Many sites draw the faces within a text as small pictures. Those of a note stand on lines of their own. */
export function writeFaces(root: Root): void {
  for (const face of findAll(root, 'img[alt]')) {
    const text = face.getAttribute('alt')?.trim() ?? '';
    if (TEXT.test(text) && FACE.test(`${face.getAttribute('src')} ${classOf(face)}`)) face.replaceWith(text);
  }
}
