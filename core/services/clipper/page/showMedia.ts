// Stands in until its readers call `settleHtml`.
import type { Maker, Root } from '../../../../common/html/dom';
import { writeFaces } from '../../../../common/html/faces';
import { type Draw, showMedia as show } from '../../../../common/html/media';
import { readTexSources } from '../../../../common/html/texSources';

export { type Draw, MISSING_PICTURE, PLAYER_LINK } from '../../../../common/html/media';

export function showMedia(root: Root, maker: Maker, draw: Draw): void {
  readTexSources(root, maker);
  writeFaces(root);
  // Comes last, so that it meets the tree as readTexSources and writeFaces leave it. Of the three
  // steps only this one gets draw.
  show(root, maker, draw);
}
