import type { AppClassProperties, BinaryFileData } from '@excalidraw/excalidraw/types';
import type { DrawingApi } from '../componentScene';

type Component = Pick<AppClassProperties, 'imageCache' | 'scene'>;

const components = new WeakMap<DrawingApi, Component>();

/** A component that isn't known reads its images by itself, which holds the window up. */
export function noteImages(api: DrawingApi, component: Component): void {
  components.set(api, component);
}

/** With the images that were read already. The component reads the others. */
export function addFiles(
  api: DrawingApi,
  files: readonly BinaryFileData[],
  images: ReadonlyMap<string, HTMLImageElement | undefined>,
): void {
  const component = components.get(api);
  // It forgets the image of a file that it gets, tells of the change, and then reads those images that it doesn't have.
  const stop = component?.scene.onUpdate(() => {
    for (const { id, mimeType } of files) {
      const image = images.get(id);
      if (image && mimeType !== 'application/octet-stream') component.imageCache.set(id, { image, mimeType });
    }
  });
  api.addFiles([...files]);
  stop?.();
}
