import { embedPictures } from '../paste/pictures/embedPictures';

const SCHEME = 'app://';
const STORED = `img[data-original-src^="${SCHEME}images/"]`;

/** The browser copies what stands on the page once its event is over. Until then the selected pictures stand there whole. */
export function carryPictures(page: HTMLElement): void {
  const selection = getSelection();
  const images = [...page.querySelectorAll<HTMLImageElement>(STORED)]
    .filter((image) => selection?.containsNode(image))
    .map((image) => ({ image, source: image.getAttribute('src') ?? '' }));
  for (const { image } of images) {
    image.dataset.storedSrc = image.dataset.originalSrc?.slice(SCHEME.length);
  }
  embedPictures(images.map(({ image }) => image));
  setTimeout(() => {
    for (const { image, source } of images) {
      image.setAttribute('src', source);
      delete image.dataset.storedSrc;
    }
  });
}
