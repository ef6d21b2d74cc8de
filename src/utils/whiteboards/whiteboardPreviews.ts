import { findBridge } from '../../api/bridge';
import { canvasToPngBlob } from '../media/canvasToPngBlob';
import { readAsDataUrl } from '../media/readAsDataUrl';
import type { Drawing } from './drawingComponent';
import { drawSceneToCanvas } from './drawSceneToCanvas';

const QUIET_MS = 1000;

/** The previews that are still to be made, by their id. */
const waiting = new Map<string, Drawing>();
let isDrawing = false;
let heldUntil = 0;

/** For each change. A large preview takes seconds, which must not fall into a stroke. */
export function holdPreviews(): void {
  heldUntil = performance.now() + QUIET_MS;
}

/** Renews the picture that stands for a whiteboard elsewhere. One is made at a time, of the latest drawing. */
export async function renewPreview(previewId: string, drawing: Drawing): Promise<void> {
  waiting.set(previewId, drawing);
  if (isDrawing) return;
  isDrawing = true;
  // The loop also meets what is added while it runs.
  for (const id of waiting.keys()) {
    await waitForQuiet();
    const latest = waiting.get(id) ?? drawing;
    waiting.delete(id);
    await savePreview(id, latest).catch((error) =>
      console.error('[WhiteboardEditor] 预览图导出失败:', error),
    );
  }
  isDrawing = false;
}

async function waitForQuiet(): Promise<void> {
  while (performance.now() < heldUntil) {
    await new Promise((resolve) => setTimeout(resolve, heldUntil - performance.now()));
  }
}

async function savePreview(previewId: string, drawing: Drawing): Promise<void> {
  const whiteboard = findBridge()?.whiteboard;
  if (!previewId || !whiteboard?.savePreview) return;
  const picture = await canvasToPngBlob(await drawSceneToCanvas(drawing, { scale: 2 }));
  const dataURL = await readAsDataUrl(picture);
  const answer = await whiteboard.savePreview(previewId, dataURL.slice(dataURL.indexOf(',') + 1));
  if (!answer.success) throw new Error(answer.error);
}
