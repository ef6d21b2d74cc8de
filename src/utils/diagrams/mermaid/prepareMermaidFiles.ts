/*
 * Turns each file of the converter into one with an id, times and a picture, under the same key;
 * an SVG gets up to three attempts: a sized SVG, a PNG, a placeholder.
 */
import { errorMessage } from '../../../../common/errorMessage';
import type {
  WhiteboardElement,
  WhiteboardImage,
  WhiteboardImages,
} from '../../../../common/types/notes/whiteboard';
import type { Size } from '../elements/types';
import { decodeDataUrlText, SVG_MIME_TYPE, svgTextToDataUrl } from '../svg/svgMarkup';
import { normalizeSvgSize } from './normalizeSvgSize';
import { placeholderPng, svgDataUrlToPng } from './rasterPictures';

type ConverterFile = Pick<WhiteboardImage, 'mimeType' | 'dataURL'> & Partial<WhiteboardImage & Size>;

/** Makes pictures that the drawing component can show of those that the converter made. Never fails. */
export async function prepareMermaidFiles(
  files: Readonly<Record<string, ConverterFile>>,
  elements: readonly WhiteboardElement[],
): Promise<WhiteboardImages> {
  const now = Date.now();
  const prepared = Object.entries(files).map(async ([key, file]) => {
    const { id = key, created = now, lastRetrieved = now, mimeType, dataURL } = file;
    // The element's size comes before the file's own. If neither has one, `Number(undefined)`
    // gives NaN, which counts as unknown later on: an SVG then takes the size of its view box, and
    // a bitmap 1200 by 800.
    const { width, height } = elements.find(({ fileId }) => fileId === key) ?? file;
    const size = { width: Number(width), height: Number(height) };
    const picture = mimeType === SVG_MIME_TYPE ? await makeShowable(dataURL, size) : { mimeType, dataURL };
    return [key, { id, created, lastRetrieved, ...picture }] as const;
  });
  return Object.fromEntries(await Promise.all(prepared));
}

async function makeShowable(dataURL: string, size: Size) {
  try {
    const sized = normalizeSvgSize(decodeDataUrlText(dataURL), size);
    if (sized) return { mimeType: SVG_MIME_TYPE, dataURL: svgTextToDataUrl(sized) };
    return { mimeType: 'image/png', dataURL: await svgDataUrlToPng(dataURL, size) };
  } catch (error) {
    // Caught here for each file, so that one broken picture doesn't reject the `Promise.all` and
    // take the others with it.
    console.warn('[mermaidNative] SVG 转 PNG 失败，使用 PNG 占位图:', errorMessage(error));
    return { mimeType: 'image/png', dataURL: placeholderPng(size) };
  }
}
