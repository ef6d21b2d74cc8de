import { toPageAddress } from '../../../../common/addresses';

/** In letters. Above this, other programs take long to paste. */
const MOST = 30_000_000;
/** In pixels, between the margins of a page of A4. Other programs would show each pixel of a picture, even beyond its edge. */
export const PAGE_WIDTH = 640;
/** A call takes only so many arguments. */
const PIECE = 10_000;

/**
 * Nobody else can load the pictures of a note, so a copy carries them inside. They are read at once, as nothing can be
 * put on the clipboard once the keys have copied.
 */
export function embedPictures(images: Iterable<HTMLImageElement>): void {
  let left = MOST;
  for (const image of images) {
    const address = toPageAddress(image.getAttribute('src') ?? '');
    const picture = readPicture(address);
    left -= picture?.length ?? 0;
    if (left < 0) return;
    if (!picture) continue;
    const stored = image.getAttribute('data-stored-src') ?? '';
    for (const name of ['src', 'data-stored-src']) image.removeAttribute(name);
    // Side by side, where `restorePictures` looks for them.
    image.setAttribute('src', picture);
    image.setAttribute('data-stored-src', stored);
    const shown = [...document.images].find((other) => other.getAttribute('src') === address);
    if (shown?.width) image.width = Math.min(shown.width, PAGE_WIDTH);
  }
}

function readPicture(address: string): string | undefined {
  try {
    const request = new XMLHttpRequest();
    request.open('GET', address, false);
    // A request that is waited for gives only text. This one has a letter for each byte.
    request.overrideMimeType('text/plain; charset=x-user-defined');
    request.send();
    const [type = ''] = request.getResponseHeader('content-type')?.split(';') ?? [];
    if (request.status !== 200 || !type.startsWith('image/')) return undefined;
    return `data:${type};base64,${btoa(toBytes(request.responseText))}`;
  } catch {
    return undefined; // Its file is missing.
  }
}

/** From 128 on, that charset has its letters in a range of their own, of which an array of bytes keeps the right part. */
function toBytes(text: string): string {
  const codes = new Uint8Array(text.length);
  for (let at = 0; at < text.length; at++) codes[at] = text.charCodeAt(at);
  const pieces: string[] = [];
  for (let start = 0; start < codes.length; start += PIECE) {
    pieces.push(String.fromCharCode(...codes.subarray(start, start + PIECE)));
  }
  return pieces.join('');
}
