import { canvasToPngBlob } from '../../utils/media/canvasToPngBlob';

/** By this the drawing component finds a scene in a PNG or an SVG. */
const SCENE_MARK = 'application/vnd.excalidraw+json';

export function mayEmbedScene({ type }: File): boolean {
  return type === 'image/png' || type === 'image/svg+xml';
}

/** The same picture, which the component will take for nothing more. */
export async function withoutEmbeddedScene(picture: File): Promise<File> {
  const text = await picture.text();
  if (!text.includes(SCENE_MARK)) return picture;
  const plain = picture.type === 'image/png' ? await redraw(picture) : text.replaceAll(SCENE_MARK, '');
  return new File([plain], picture.name, { type: picture.type });
}

async function redraw(picture: Blob): Promise<Blob> {
  const bitmap = await createImageBitmap(picture);
  const { width, height } = bitmap;
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  canvas.getContext('2d')?.drawImage(bitmap, 0, 0);
  bitmap.close();
  return canvasToPngBlob(canvas);
}
