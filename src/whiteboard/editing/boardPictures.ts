import { findBridge, requireBridge } from '../../api/bridge';
import { errorMessage } from '../../api/errorMessage';
import { notifyError } from '../../ui/notify/notify';
import { debugLogger } from '../../utils/debugLogger';
import { canvasToPngBlob } from '../../utils/media/canvasToPngBlob';
import { readAsDataUrl } from '../../utils/media/readAsDataUrl';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { drawSceneToCanvas } from '../../utils/whiteboards/drawSceneToCanvas';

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
  const dataURL = await readAsDataUrl(await drawPng(drawing, 2));
  const answer = await whiteboard.savePreview(previewId, dataURL.slice(dataURL.indexOf(',') + 1));
  if (!answer.success) throw new Error(answer.error);
}

/** The core asks the user where to. */
export async function exportScenePng(noteId: number, drawing: Drawing): Promise<void> {
  try {
    debugLogger.log('[WhiteboardEditor] 导出 PNG');
    const picture = new Uint8Array(await (await drawPng(drawing, 3)).arrayBuffer());
    const title = `whiteboard-${noteId}`;
    const answer = await requireBridge().notes.exportDocument({ format: 'png', title, picture });
    if (answer.success) debugLogger.log('[WhiteboardEditor] 导出 PNG 成功');
    else if (!answer.canceled) throw new Error(answer.error);
  } catch (error) {
    console.error('[WhiteboardEditor] 导出 PNG 失败', error);
    // Who has chosen a place and hears nothing takes the picture for saved.
    notifyError(`导出 PNG 失败：${errorMessage(error)}`);
  }
}

async function drawPng(drawing: Drawing, scale: number): Promise<Blob> {
  return canvasToPngBlob(await drawSceneToCanvas(drawing, { scale }));
}
