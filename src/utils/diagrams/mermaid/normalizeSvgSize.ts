import type { Size } from '../elements/types';
import { parseSvg, readViewBox, setSvgSize } from '../svg/svgMarkup';

/** The renderer's picture with a size in numbers. Nothing when it is no SVG, or no size is known. */
export function normalizeSvgSize(svgText: string, wanted: Size): string | undefined {
  const root = parseSvg(closeVoidTags(svgText));
  if (!(root instanceof SVGSVGElement)) return undefined;
  const viewBox = readViewBox(root);
  const width = wanted.width > 0 ? wanted.width : viewBox?.width;
  const height = wanted.height > 0 ? wanted.height : viewBox?.height;
  if (!width || !height) return undefined;
  setSvgSize(root, { width, height });
  root.style.removeProperty('max-width');
  return new XMLSerializer().serializeToString(root);
}

/** The renderer writes its labels as HTML, and a picture is read as XML. */
export function closeVoidTags(svgText: string): string {
  return svgText.replace(/<(br|hr)>/gi, '<$1/>').replace(/&nbsp;/gi, '&#160;');
}
