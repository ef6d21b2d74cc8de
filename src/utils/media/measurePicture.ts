import type { Size } from '../diagrams/elements/types';

/** Nothing for what the browser can't show. It doesn't have to decode the whole picture for that. */
export async function measurePicture(address: string): Promise<Size | undefined> {
  const image = new Image();
  const isRead = new Promise<boolean>((resolve) => {
    image.onload = () => resolve(true);
    image.onerror = () => resolve(false);
  });
  image.src = address;
  if (!(await isRead)) return undefined;
  const { naturalWidth: width, naturalHeight: height } = image;
  return width > 0 && height > 0 ? { width, height } : undefined;
}
