import { embedPictures } from '../paste/pictures/embedPictures';

const SCHEME = 'app://';
const STORED = `img[src][data-original-src^="${SCHEME}images/"]`;

/**
 * The browser copies what stands on the page once its event is over. Until the next frame, copies that hold their pictures
 * stand there for the selected ones, which would have to load again if they had another address meanwhile.
 */
export function carryPictures(page: HTMLElement): void {
  const selection = getSelection();
  const images = [...page.querySelectorAll<HTMLImageElement>(STORED)].filter((image) =>
    selection?.containsNode(image),
  );
  const copies = new Map(images.map((image) => [image.cloneNode() as HTMLImageElement, image]));
  for (const { dataset } of copies.keys()) dataset.storedSrc = dataset.originalSrc?.slice(SCHEME.length);
  embedPictures(copies.keys());
  for (const [copy, image] of copies) {
    if (!copy.src.startsWith('data:')) continue;
    const { display } = image.style;
    image.before(copy);
    image.style.display = 'none';
    requestAnimationFrame(() => {
      copy.remove();
      image.style.display = display;
    });
  }
}
