import type { ExternalScene } from '../../../common/types/files/externalFile';
import type { WhiteboardImage, WhiteboardImages } from '../../../common/types/notes/whiteboard';

export type SceneLook = Pick<ExternalScene, 'elements' | 'appState'>;

/** What the window needs of the drawing component. */
export interface SceneCanvas {
  getSceneElements(): ExternalScene['elements'];
  getAppState(): { readonly viewBackgroundColor: string };
  getFiles(): WhiteboardImages;
}

/** Equal for two scenes that differ only in scrolling, zoom or selection. */
export function sceneFingerprint({ elements, appState }: SceneLook): string {
  return JSON.stringify([
    elements.filter(({ isDeleted }) => !isDeleted),
    appState?.viewBackgroundColor ?? '',
  ]);
}

export function readCanvas(canvas: SceneCanvas): ExternalScene {
  return {
    elements: canvas.getSceneElements(),
    appState: { viewBackgroundColor: canvas.getAppState().viewBackgroundColor },
    files: canvas.getFiles(),
  };
}

/**
 * The scene with just the pictures that it shows. A picture that `opened` lacked already will never come, and must not keep
 * the file from being saved.
 */
export function snapshotWhiteboardScene(canvas: SceneCanvas | null, opened: ExternalScene): ExternalScene {
  if (!canvas) throw new Error('白板尚未加载完成');
  const scene = readCanvas(canvas);
  const openedIds = findFileIds(opened);
  const files: [string, WhiteboardImage][] = [];
  for (const id of findFileIds(scene)) {
    const image = scene.files[id] ?? opened.files[id];
    if (!image?.dataURL && !openedIds.has(id)) throw new Error('白板图片尚未加载完成，请稍后保存');
    if (image) files.push([id, image]);
  }
  return { ...scene, files: Object.fromEntries(files) };
}

function findFileIds({ elements }: SceneLook): Set<string> {
  return new Set(elements.flatMap(({ fileId }) => (typeof fileId === 'string' ? [fileId] : [])));
}
