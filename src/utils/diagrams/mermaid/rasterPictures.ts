/*
 * Draws either an SVG or a red-framed notice onto a white canvas and returns it as a PNG data URL;
 * both ways share the same rules for size and scale.
 */
import { clamp } from '../../clamp';
import type { Size } from '../elements/types';
import { decodeDataUrlText, svgTextToDataUrl } from '../svg/svgMarkup';
import { closeVoidTags, normalizeSvgSize } from './normalizeSvgSize';

const MAX_PIXELS = 36_000_000;
const RED = '#e03131';

/** As a data URL, at several times its size so that it bears zooming. */
export async function svgDataUrlToPng(dataURL: string, wanted: Size): Promise<string> {
  const size = logicalSize(wanted);
  const context = createWhiteBitmap(size, rasterScale(size));
  if (!context) throw new Error('无法创建 Canvas 上下文');

  const svgText = decodeDataUrlText(dataURL);
  const image = new Image();
  image.src = svgTextToDataUrl(normalizeSvgSize(svgText, size) ?? closeVoidTags(svgText));
  // Decoding must finish before `drawImage`, which would otherwise have nothing to draw.
  await image.decode().catch((cause) => {
    throw new Error('SVG 转 PNG 失败', { cause });
  });
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, 0, 0, size.width, size.height);
  return context.canvas.toDataURL('image/png');
}

/** Stands for a diagram that can't be shown. Its source stays with the element. */
export function placeholderPng(wanted: Size): string {
  const size = logicalSize(wanted);
  const context = createWhiteBitmap(size, Math.min(2, rasterScale(size)));
  // The last resort of `makeShowable` gives an empty string here, where `svgDataUrlToPng` throws.
  if (!context) return '';
  Object.assign(context, { strokeStyle: RED, fillStyle: RED, lineWidth: 3, font: '24px sans-serif' });
  context.strokeRect(12, 12, size.width - 24, size.height - 24);
  context.fillText('Mermaid image render failed', 32, 56);
  return context.canvas.toDataURL('image/png');
}

function logicalSize({ width, height }: Size): Size {
  // Zero and NaN become 1200 or 800, and a negative or tiny size becomes 1, so the area by which
  // `rasterScale` divides is never zero.
  return { width: Math.max(1, Math.ceil(width || 1200)), height: Math.max(1, Math.ceil(height || 800)) };
}

function rasterScale({ width, height }: Size): number {
  const sharp = clamp(3 * (devicePixelRatio || 1), 3, 6);
  // At a pixel ratio of 1, 1200 by 800 gets scale 3. For 4500 by 2000 the limit allows only
  // √(36,000,000 / 9,000,000) = 2, a bitmap of 9000 by 4000. The floor of 1 takes precedence over
  // the limit.
  return Math.max(1, Math.min(sharp, Math.sqrt(MAX_PIXELS / (width * height))));
}

/** It is drawn on in logical units. */
function createWhiteBitmap({ width, height }: Size, scale: number): CanvasRenderingContext2D | undefined {
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(width * scale);
  canvas.height = Math.round(height * scale);
  const context = canvas.getContext('2d');
  if (!context) return undefined;
  context.fillStyle = '#ffffff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  // Comes after the fill, which is measured in bitmap pixels.
  context.scale(scale, scale);
  return context;
}
