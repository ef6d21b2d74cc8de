import type { Size } from '../elements/types';
import { parseSvg, readViewBox, setSvgSize, svgTextToDataUrl } from './svgMarkup';

const MAX_CHARACTERS = 500_000;
const MAX_ELEMENTS = 2500;
const MAX_DIMENSION = 100_000;

/** Units of lengths, by how many make an inch. Each has 96 pixels on the screen. */
const PER_INCH: Readonly<Record<string, number>> = { in: 1, cm: 2.54, mm: 25.4, pt: 72, pc: 6 };

const REMOVED_SVG_ELEMENTS: ReadonlySet<string> = new Set([
  ...['script', 'foreignobject', 'iframe', 'object', 'embed', 'audio', 'video', 'canvas'],
  ...['link', 'meta', 'set', 'animate', 'animatemotion', 'animatetransform'],
]);
const UNSAFE_VALUE = /(?:java|vb)script\s*:|data\s*:\s*text\/html|expression\(|@import/i;
/** In the picture itself. Plots and other drawings bring their photos along. */
const INSIDE = /^(?:#|data:image\/(?:png|jpe?g|gif|webp)[;,])/i;
const UNSAFE_DECLARATION = /javascript\s*:|expression\(|@import|behavior\s*:|-moz-binding/i;

interface CleanSvg extends Size {
  readonly svgText: string;
}

/** Makes a still picture that needs nothing from outside of the code. Unsafe parts go silently; what is no SVG throws. */
export function sanitizeSvgCode(code: string): CleanSvg {
  const root = readPicture(extractSvgMarkup(code));
  const descendants = [...root.querySelectorAll('*')];
  if (descendants.length + 1 > MAX_ELEMENTS) throw new Error('SVG 元素过多，请控制在 2500 个以内');

  cleanAttributes(root);
  for (const element of descendants) {
    const name = element.localName.toLowerCase();
    if (name === 'style') element.textContent = cleanStyleSheet(element.textContent);
    if (REMOVED_SVG_ELEMENTS.has(name) || (name === 'style' && element.textContent === '')) element.remove();
    else cleanAttributes(element);
  }

  const viewBox = readViewBox(root);
  const size = {
    width: svgSizeValue(viewBox?.width ?? root.getAttribute('width'), 1200),
    height: svgSizeValue(viewBox?.height ?? root.getAttribute('height'), 800),
  };
  setSvgSize(root, size);
  if (!root.hasAttribute('preserveAspectRatio')) root.setAttribute('preserveAspectRatio', 'xMidYMid meet');
  return { svgText: new XMLSerializer().serializeToString(root), ...size };
}

export function svgCodeToDataUrl(code: string): string {
  return svgTextToDataUrl(sanitizeSvgCode(code).svgText);
}

/** Without the code fence or the explanation around it. */
function extractSvgMarkup(code: string): string {
  const text = code.trim();
  const start = text.search(/<svg(?=[\s/>])/i);
  const end = [...text.matchAll(/<\/svg>/gi)].at(-1)?.index ?? -1;
  return start >= 0 && end > start ? text.slice(start, end + '</svg>'.length) : text;
}

function readPicture(markup: string): Element {
  if (markup === '') throw new Error('请输入完整的 SVG 代码');
  if (markup.length > MAX_CHARACTERS) throw new Error('SVG 代码过大，请控制在 500 KB 以内');
  if (typeof DOMParser === 'undefined' || typeof XMLSerializer === 'undefined') {
    throw new Error('当前环境不支持 SVG 解析');
  }
  if (/<!doctype|<!entity/i.test(markup)) throw new Error('SVG 不允许包含 DOCTYPE 或实体声明');
  const root = parseSvg(markup);
  if (!root) throw new Error('SVG 语法无效，请检查标签是否完整闭合');
  if (root.localName.toLowerCase() !== 'svg') throw new Error('代码必须以 <svg> 为根元素');
  return root;
}

function cleanAttributes(element: Element): void {
  for (const attribute of [...element.attributes]) {
    // By the local name, since a document may call the namespace of links what it likes.
    const name = attribute.localName.toLowerCase();
    if (name === 'style') attribute.value = sanitizeStyleAttribute(attribute.value);
    const isKept = name === 'style' ? attribute.value !== '' : isSafe(name, attribute.value.trim());
    if (!isKept) element.removeAttributeNode(attribute);
  }
}

function isSafe(name: string, value: string): boolean {
  if (name.startsWith('on')) return false;
  if (name === 'href') return INSIDE.test(value);
  return !UNSAFE_VALUE.test(value) && hasOnlyLocalUrls(value);
}

/** In which drawing programs keep their colours. Of a sheet made like this one the parser loads no other. */
function cleanStyleSheet(css: string): string {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(css);
  return writeRules(sheet.cssRules);
}

/** Only those that a still picture needs. */
function writeRules(rules: CSSRuleList): string {
  const written = [...rules].map((rule) => {
    const isMedia = rule instanceof CSSMediaRule;
    if (!isMedia && !(rule instanceof CSSStyleRule)) return '';
    const head = isMedia ? `@media ${rule.media.mediaText}` : rule.selectorText;
    const body = isMedia ? writeRules(rule.cssRules) : sanitizeStyleAttribute(rule.style.cssText);
    return body && `${head} { ${body} }`;
  });
  return written.filter(Boolean).join('\n');
}

function sanitizeStyleAttribute(style: string): string {
  return style
    .split(';')
    .map((declaration) => declaration.trim())
    .filter((declaration) => declaration && !UNSAFE_DECLARATION.test(declaration))
    .filter(hasOnlyLocalUrls)
    .join('; ');
}

/** A name with a backslash in it can be read as "url", too. */
function hasOnlyLocalUrls(value: string): boolean {
  return !/(?:url|\\[\w\s\\-]*)\((?![\s'"]*#)/i.test(value);
}

function svgSizeValue(value: string | number | null, fallback: number): number {
  const text = String(value).trim();
  // A share of the page says nothing of how large the drawing is.
  if (text.endsWith('%')) return fallback;
  const perInch = PER_INCH[text.slice(-2).toLowerCase()];
  const number = Number.parseFloat(text.replace(/[^\d.+-]/g, ''));
  const size = perInch ? (number / perInch) * 96 : number;
  return Number.isFinite(size) && size > 0 ? Math.min(size, MAX_DIMENSION) : fallback;
}
