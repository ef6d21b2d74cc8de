import type { JSDOM } from 'jsdom';
import { standAlone, toPicture } from '../../../../common/markdown/drawings';
import { type Draw, MISSING_PICTURE } from './showMedia';

/** For a page whose scripts don't run: what they would have drawn is missing. */
export function drawIn({ XMLSerializer }: JSDOM['window']): Draw {
  const serializer = new XMLSerializer();
  return (drawing) => {
    if (drawing.nodeName === 'CANVAS') return MISSING_PICTURE;
    standAlone(drawing);
    try {
      return toPicture(serializer.serializeToString(drawing));
    } catch {
      return MISSING_PICTURE; // HTML allows signs that no drawing may have.
    }
  };
}
