import { MAX_IMAGE_HEIGHT } from '../styles/fileSx';

type Size = readonly [width: number, height: number];

interface Room {
  readonly width: string;
  readonly height: string;
  readonly aspectRatio: string;
}

const ITEM = 'zezar-image-sizes';
/** The oldest go. With their addresses these take some 200 kB. */
const MAX_IMAGES = 3000;
/** Longer addresses hold the image itself, which is there at once. */
const MAX_ADDRESS_LENGTH = 500;
const PAUSE_MS = 1000;

let known: Map<string, Size> | undefined;
/** They wait to be stored. */
const drawnSince = new Map<string, Size>();

/** The preview names stored images by their address, and the editor by their path. */
const nameOf = (source: string) => source.replace(/^app:\/\//, '');

/** The room that an image took when it was last drawn on this computer. */
export function findImageRoom(source: string): Room | undefined {
  const [width, height] = getSizes().get(nameOf(source)) ?? [0, 0];
  if (!width || !height) return undefined;
  return {
    width: `min(${width}px, ${(MAX_IMAGE_HEIGHT * width) / height}px)`,
    height: 'auto',
    aspectRatio: `auto ${width} / ${height}`,
  };
}

/** Keeps an image's room free until it is loaded: the text below needn't move when it comes. */
export function reserveRoom(image: HTMLImageElement, source: string): void {
  // The note may give it a size of its own.
  if (image.naturalWidth > 0 || image.matches('[width], [height], [style]')) return;
  if (!getSizes().has(nameOf(source)) && !isFromWeb(source)) image.dataset.isNew = '';
  Object.assign(image.style, findImageRoom(source));
  const release = () => {
    delete image.dataset.isNew;
    image.removeAttribute('style');
    keepSize(nameOf(source), readSize(image));
  };
  image.addEventListener('load', release, { once: true });
  image.addEventListener('error', release, { once: true });
}

function isFromWeb(source: string): boolean {
  return /^https?:/i.test(source);
}

function readSize({ naturalWidth, naturalHeight, offsetWidth, offsetHeight }: HTMLImageElement): Size {
  // The sign that stands for an image which can't be had.
  if (!naturalWidth || !naturalHeight) return [offsetWidth, offsetHeight];
  // Some drawings have a shape alone, and fill what they are given.
  const scale = offsetHeight > naturalHeight ? 100 : 1;
  return [naturalWidth * scale, naturalHeight * scale];
}

function keepSize(source: string, size: Size): void {
  if (source.length > MAX_ADDRESS_LENGTH) return;
  if (String(getSizes().get(source)) === String(size)) return;
  getSizes().set(source, size);
  if (drawnSince.size === 0) setTimeout(store, PAUSE_MS);
  drawnSince.set(source, size);
}

function getSizes(): Map<string, Size> {
  known ??= readSizes();
  return known;
}

function store(): void {
  // Other windows have drawn images, too.
  const sizes = readSizes();
  for (const [source, size] of drawnSince) {
    sizes.delete(source);
    sizes.set(source, size);
  }
  drawnSince.clear();
  try {
    localStorage.setItem(ITEM, JSON.stringify([...sizes].slice(-MAX_IMAGES)));
  } catch (error) {
    console.warn('[store] 图片尺寸无法保存:', error);
  }
}

function readSizes(): Map<string, Size> {
  try {
    const stored: unknown = JSON.parse(localStorage.getItem(ITEM) ?? '[]');
    return new Map(Array.isArray(stored) ? stored.filter(isEntry) : []);
  } catch {
    return new Map(); // Damaged, or a page without storage.
  }
}

function isEntry(entry: unknown): entry is [string, Size] {
  if (!Array.isArray(entry)) return false;
  const [source, size] = entry;
  return typeof source === 'string' && Array.isArray(size) && size.every(Number.isFinite);
}
