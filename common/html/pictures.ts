import { findAll, type HtmlElement, type Maker, type Root, readStyle, styleOf, unwrap } from './dom';

/** Where pages have the address of a picture that they load only when somebody scrolls to it. */
const LAZY_SOURCES = [
  ...['data-src', 'data-original', 'data-actualsrc', 'data-lazy-src', 'data-original-src', 'data-lazyload'],
  ...['zoomfile', 'file'],
];
const STAND_IN = /^(?:$|data:|about:)/;
const STAND_IN_FILE =
  /(?:^|[/_-])(?:loading|placeholder|blank|spacer|lazy\w*|transparent|none|pixel|1x1)[\w-]*\.(?:gif|png|svg|jpe?g)(?:[?#]|$)/i;
const ABSOLUTE = /^(?:https?:)?\/\//i;
const PICTURE = /^(?:https?:)?\/\/|^\.{0,2}\/|\.(?:jpe?g|png|gif|webp|avif|bmp|svg)(?:[?#]|$)/i;

/** Forums indent their answers by them, and others count their readers. */
const SPACERS = ['width', 'height'].map((side) => `img[${side}="0"], img[${side}="1"]`).join();

const DRAWING = /\.svg(?:[?#]|$)/i;
const PHOTO = /\.(?:jpe?g|png|webp|avif|svg)(?:[?#]|$)/i;
const DOT = /\.gif(?:[?#]|$)/i;
const COUNTER = /\/(?:analytics|beacon|count(?:er)?|hits?|pixel|stats?|track(?:er|ing)?)\.\w+(?:[?#]|$)/i;
const LEAST_OF_PHOTO = 200;
const OUT_OF_SIGHT =
  /visibility:\s*hidden|opacity:\s*0(?![.\d])|^(?!.*(?:inset|min-width|object-fit):).*position:\s*(?:absolute|fixed)/is;

export interface Whereabouts {
  /** The page's address. Without one, its relative addresses mean nothing. */
  readonly base?: string | undefined;
  /** Whether it can have been saved with its pictures, so that a file which it shows is the real one. */
  readonly isSaved?: boolean | undefined;
}

/** Until somebody scrolls to a picture, the page shows a stand-in: nothing, a dot, or a file such as "loading.gif". */
export function loadPictures(root: Root, { base, isSaved }: Whereabouts): void {
  for (const image of findAll(root, 'img')) {
    const shown = image.getAttribute('src')?.trim() ?? '';
    const isEmpty = STAND_IN.test(shown);
    if (isSaved && !isEmpty && !STAND_IN_FILE.test(shown)) continue;
    const sources = isEmpty ? [...lazySources(image), ...otherSizes(image)] : lazySources(image);
    const isMeant = (source: string) =>
      (isEmpty || PICTURE.test(source)) && (isSaved || base || ABSOLUTE.test(source));
    const real = sources.find(isMeant);
    if (real) image.setAttribute('src', real.replace(/^\/\//, 'https://'));
  }
}

/** Some pages have only an empty box until then, beside what they show where no scripts run. */
export function fillBoxes(root: Root, maker: Maker): void {
  for (const plain of findAll(root, 'noscript')) {
    const box = plain.nextElementSibling;
    if (!box?.matches('span, div') || box.textContent?.trim() || box.querySelector('img')) continue;
    const address = readPlain(plain, 'src');
    const isMeant = ({ name, value }: { name: string; value: string }) =>
      /^data-.*src$/.test(name) && (value === address || (PHOTO.test(value) && PHOTO.test(address)));
    if (!address || !Array.from(box.attributes).some(isMeant)) continue;
    const image = maker.createElement('img');
    image.setAttribute('data-src', address);
    image.setAttribute('alt', readPlain(plain, 'alt'));
    box.replaceWith(image);
  }
}

/** Pictures that nobody sees. One that waits for its address can be as small. */
export function removeSpacers(root: Root): void {
  for (const image of findAll(root, SPACERS)) {
    if (!isSeen(image) && lazySources(image).length === 0) image.remove();
  }
}

/** Many systems write "0" for a size that they don't know, and "1" for that of a drawing. The style of the page has the real one. */
function isSeen(image: HtmlElement): boolean {
  const width = readStyle(image, 'width');
  if (width || image.hasAttribute('srcset')) return !/^[01](?:px)?$/.test(width);
  const sizes = ['width', 'height'].map((side) => Number.parseFloat(image.getAttribute(side) ?? ''));
  const hasSize = sizes.some((size) => size > 1);
  const address = image.getAttribute('src') ?? '';
  if (STAND_IN_FILE.test(address)) return false;
  if (sizes.includes(1)) return !hasSize && DRAWING.test(address);
  if (hasSize || image.getAttribute('alt')?.trim()) return !DOT.test(address);
  const isHidden = image.getAttribute('aria-hidden') === 'true' || OUT_OF_SIGHT.test(styleOf(image));
  return PHOTO.test(address) && !COUNTER.test(address) && !isHidden;
}

/** Keeps the pictures that a click enlarges. Shops choose by such a button what is shown large. */
export function keepPhotos(page: Root): void {
  const shown = new Set(findAll(page, 'img:not(button *)').map(readFile));
  for (const button of findAll(page, 'button:has(img)')) {
    const isNew = findAll(button, 'img').some((image) => isPhoto(image) && !shown.has(readFile(image)));
    if (!button.matches('figure *') && (!isNew || button.textContent?.trim())) continue;
    for (const image of findAll(button, 'img')) shown.add(readFile(image));
    unwrap(button);
  }
}

/** A smaller picture only tells what a press on the button does. */
function isPhoto(image: HtmlElement): boolean {
  const width = readStyle(image, 'width') || image.getAttribute('width');
  return Number.parseFloat(width ?? '') >= LEAST_OF_PHOTO;
}

/** Without what asks the server for another size. */
function readFile(image: HtmlElement): string | undefined {
  return image.getAttribute('src')?.split('?')[0];
}

export function lazySources(image: HtmlElement): string[] {
  const named = LAZY_SOURCES.map((name) => image.getAttribute(name)?.trim() ?? '');
  return [...named, findLargest(image, 'data-srcset')].filter(Boolean);
}

/** What browsers choose from, and what those without scripts show. */
function otherSizes(image: HtmlElement): string[] {
  const sizes = sizedParts(image).flatMap((one) => [
    findLargest(one, 'srcset'),
    findLargest(one, 'data-srcset'),
  ]);
  const plain = image.nextElementSibling;
  const address = plain?.nodeName === 'NOSCRIPT' ? readPlain(plain, 'src') : '';
  return [...sizes, address].filter((source) => !STAND_IN.test(source));
}

/** Of the picture in there. Where scripts run, it is only a text. */
function readPlain(plain: HtmlElement, name: 'src' | 'alt'): string {
  const image = plain.querySelector('img');
  const [, value = ''] =
    new RegExp(`<img\\s(?:[^>]*?\\s)?${name}="([^"]*)"`, 'i').exec(plain.textContent ?? '') ?? [];
  return image?.getAttribute(name) ?? value.replaceAll('&amp;', '&');
}

/** All addresses that it has, the shown one first. A page is saved with only one of them, which its browser has chosen. */
export function listSources(image: HtmlElement): string[] {
  const shown = image.getAttribute('src')?.trim() ?? '';
  const sizes = sizedParts(image).flatMap((one) => readSizes(one, 'srcset'));
  return [shown, ...lazySources(image), ...sizes].filter(Boolean);
}

function sizedParts(image: HtmlElement): HtmlElement[] {
  const around = image.parentElement;
  return [image, ...(around?.nodeName === 'PICTURE' ? findAll(around, 'source') : [])];
}

/** The last is usually the largest. */
function findLargest(image: HtmlElement, name: string): string {
  return readSizes(image, name).at(-1) ?? '';
}

/** An address can hold commas, too. */
function readSizes(image: HtmlElement, name: string): string[] {
  const sizes = (image.getAttribute(name) ?? '').matchAll(/([^\s,](?:\S*[^\s,])?)(?:\s[^,]*)?(?:,|$)/g);
  return Array.from(sizes, ([, address = '']) => address);
}

/**
 * As the page's own `base` element wants it, which its parts know nothing of. Links within the page stay as they are: a finder of
 * articles drops a part that is mostly links, but hardly counts these.
 */
export function settleAddresses(root: Root, base: string): void {
  for (const element of findAll(root, 'a[href]:not([href^="#"]), [src]')) {
    const name = element.hasAttribute('src') ? 'src' : 'href';
    element.setAttribute(name, toAbsolute(element.getAttribute(name) ?? '', base));
  }
}

export function toAbsolute(address: string, base: string): string {
  return address && URL.canParse(address, base) ? new URL(address, base).href : address;
}
