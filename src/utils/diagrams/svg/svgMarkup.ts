import type { Size } from '../elements/types';

const SVG_NAMESPACE = 'http://www.w3.org/2000/svg';
export const SVG_MIME_TYPE = 'image/svg+xml';

/** More bytes at once would make too long a list of arguments. */
const SLICE = 32_768;

/** The root of a document, or nothing when it isn't well-formed. An `svg` root comes in the SVG namespace. */
export function parseSvg(markup: string): Element | undefined {
  const root = parseXml(markup);
  if (root?.localName.toLowerCase() !== 'svg' || root.namespaceURI === SVG_NAMESPACE) return root;
  // A namespace can't be changed on the tree: the children would keep theirs, and nothing would be drawn.
  const declare = (_tag: string, attributes: string) =>
    `<svg xmlns="${SVG_NAMESPACE}"${attributes.replace(/\sxmlns\s*=\s*("[^"]*"|'[^']*')/, '')}`;
  return parseXml(markup.replace(/<svg\b([^>]*)/i, declare).replace(/<\/svg>$/i, '</svg>'));
}

function parseXml(markup: string): Element | undefined {
  const parsed = new DOMParser().parseFromString(markup, SVG_MIME_TYPE);
  return parsed.getElementsByTagName('parsererror').length > 0 ? undefined : parsed.documentElement;
}

/** Nothing for a view box that is missing or of no use. */
export function readViewBox(root: Element): Size | undefined {
  const numbers = (root.getAttribute('viewBox') ?? '')
    .trim()
    .split(/[\s,]+/)
    .map(Number);
  const [, , width = 0, height = 0] = numbers;
  const isValid = numbers.length === 4 && numbers.every(Number.isFinite) && width > 0 && height > 0;
  return isValid ? { width, height } : undefined;
}

/** The drawing component scales a picture well only when it has a view box and a size in numbers. */
export function setSvgSize(root: Element, { width, height }: Size): void {
  if (!readViewBox(root)) root.setAttribute('viewBox', `0 0 ${width} ${height}`);
  root.setAttribute('width', String(width));
  root.setAttribute('height', String(height));
}

export function svgTextToDataUrl(svgText: string): string {
  const bytes = new TextEncoder().encode(svgText);
  let binary = '';
  for (let start = 0; start < bytes.length; start += SLICE) {
    binary += String.fromCharCode(...bytes.subarray(start, start + SLICE));
  }
  return `data:${SVG_MIME_TYPE};base64,${btoa(binary)}`;
}

export function decodeDataUrlText(dataURL: string): string {
  const start = dataURL.indexOf(',') + 1;
  const payload = dataURL.slice(start);
  if (!/;base64,$/i.test(dataURL.slice(0, start))) return decodeURIComponent(payload);
  return new TextDecoder().decode(Uint8Array.from(atob(payload), (character) => character.charCodeAt(0)));
}
