import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import { drawSceneToCanvas } from '../../whiteboards/drawSceneToCanvas';
import type { ImageFiles } from '../elements/types';

interface PreviewOptions {
  readonly dark?: boolean;
  /** Of the longer side, in pixels. */
  readonly maxSize?: number;
}

/** A PNG as a data URL, so that a model can look at what it has drawn. */
export async function renderCanvasPreview(
  elements: readonly WhiteboardElement[],
  files: ImageFiles = {},
  { dark = false, maxSize = 1400 }: PreviewOptions = {},
): Promise<string> {
  // White also for a dark picture: the dark rendering inverts it to #121212.
  const appState = { viewBackgroundColor: '#ffffff' };
  const canvas = await drawSceneToCanvas({ elements, appState, files }, { maxSide: maxSize, dark });
  const picture = canvas.toDataURL('image/png');
  if (!picture.startsWith('data:image/png')) throw new Error('画布预览读取失败');
  return picture;
}
