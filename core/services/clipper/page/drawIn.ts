import type { JSDOM } from 'jsdom';
import { type Draw, drawAlone } from '../../../../common/html/media';

/** For a page that the core has parsed. */
export function drawIn({ XMLSerializer }: JSDOM['window']): Draw {
  const serializer = new XMLSerializer();
  return drawAlone((drawing) => serializer.serializeToString(drawing));
}
