import { findDrawnSize, keepDrawnSize, type Size } from '../../../utils/dom/drawnSizes';
import { MAX_IMAGE_HEIGHT } from '../styles/fileSx';

interface Room {
  readonly width: string;
  readonly height: string;
  readonly aspectRatio: string;
}

/** The preview names stored images by their address, and the editor by their path. */
const nameOf = (source: string) => source.replace(/^app:\/\//, '');

/** The room that an image took when it was last drawn on this computer. */
export function findImageRoom(source: string): Room | undefined {
  const [width, height] = findDrawnSize(nameOf(source)) ?? [0, 0];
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
  const room = findImageRoom(source);
  if (!room && !isFromWeb(source)) image.dataset.isNew = '';
  Object.assign(image.style, room);
  const release = () => {
    delete image.dataset.isNew;
    image.removeAttribute('style');
    keepDrawnSize(nameOf(source), readSize(image));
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
