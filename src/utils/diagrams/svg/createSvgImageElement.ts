/*
 * Turns SVG code into an image element and the file it points to, joined by a fresh file id.
 * Cleaning comes first and throws before anything is made; the stored source and the data URL both
 * hold the cleaned text. The size on the board is then worked out from the picture's own.
 */
import { createImageElement } from '../elements/builders';
import type { ContentOffset, ImageElement, ImageFiles, Size } from '../elements/types';
import { sanitizeSvgCode } from './sanitizeSvgCode';
import { SVG_MIME_TYPE, svgTextToDataUrl } from './svgMarkup';

/** Small pictures grow toward this length, at most twofold. */
const WANTED_SIDE = 320;
export const MIN_SVG_SIDE = 24;

interface SvgImageOptions extends Partial<ContentOffset> {
  /** Who wrote the code. */
  readonly source?: string;
  readonly maxWidth?: number;
  readonly maxHeight?: number;
}

/** One picture element and its file. The element keeps the cleaned code, so that it can be edited later. */
export function createSvgImageElement(
  code: string,
  { offsetX = 100, offsetY = 100, source = 'manual', maxWidth = 960, maxHeight = 720 }: SvgImageOptions = {},
): { readonly elements: readonly [ImageElement]; readonly files: ImageFiles } {
  const { svgText, ...size } = sanitizeSvgCode(code);
  const fileId = `svg_${crypto.randomUUID().replaceAll('-', '')}`;
  const fitted = fitSvgSize(size, { width: maxWidth, height: maxHeight });
  const element: ImageElement = {
    ...createImageElement(fileId, { x: offsetX, y: offsetY, ...fitted }),
    crop: null,
    customData: { kind: 'svg-image', svgSource: svgText, generatedBy: source },
  };
  const times = { created: element.updated, lastRetrieved: element.updated };
  const file = { id: fileId, mimeType: SVG_MIME_TYPE, dataURL: svgTextToDataUrl(svgText), ...times };
  return { elements: [element], files: { [fileId]: file } };
}

function fitSvgSize({ width, height }: Size, room: Size): Size {
  // Capped at 1, so this step only shrinks: 2000 × 1000 in 960 × 720 gives 0.48.
  const fitting = Math.min(1, room.width / width, room.height / height);
  const side = Math.max(width, height) * fitting;
  const scale = side < WANTED_SIDE ? fitting * Math.min(2, WANTED_SIDE / side) : fitting;
  // Each side is raised by itself, so a very thin picture loses its proportions: 4000 × 10 in 960
  // × 720 becomes 960 × 24.
  const scaled = (length: number) => Math.max(MIN_SVG_SIDE, Math.round(length * scale));
  return { width: scaled(width), height: scaled(height) };
}
