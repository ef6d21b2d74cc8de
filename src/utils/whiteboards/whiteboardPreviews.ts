import { findBridge } from '../../api/bridge';
import { canvasToPngBlob } from '../media/canvasToPngBlob';
import { readAsDataUrl } from '../media/readAsDataUrl';
import { pause } from '../time/pause';
import type { Drawing } from './drawingComponent';
import { drawSceneToCanvas } from './drawSceneToCanvas';

/** The window stands still while a preview is drawn: for the blink of an eye, or with thousands of shapes for a second. */
const QUIET = { leastMs: 1000, msPerShape: 3 };
const LOOK_MS = 200;
const LONGEST_HOLD_MS = 5000;
const FAILED = '[WhiteboardEditor] 预览图导出失败:';
const USER_AT_WORK = ['pointermove', 'pointerdown', 'wheel', 'keydown'];

/** The previews that are still to be made, by their id. */
const waiting = new Map<string, Drawing>();
let drawing: Promise<void> | undefined;
let lastWork: number | undefined;
let isHurried = false;

/**
 * Renews the picture that stands for a whiteboard elsewhere, once nobody is at work in the window. One is made at a time, of
 * the latest drawing.
 */
export function renewPreview(previewId: string, latest: Drawing): Promise<void> {
  if (lastWork === undefined) followWork();
  waiting.set(previewId, latest);
  drawing ??= drawWaiting().finally(() => {
    drawing = undefined;
  });
  return drawing;
}

/** For a window that is about to close. An old preview is no reason to hold it for long. */
export async function finishPreviews(): Promise<void> {
  isHurried = true;
  await Promise.race([drawing, pause(LONGEST_HOLD_MS)]);
  isHurried = false;
}

function followWork(): void {
  const note = () => {
    lastWork = performance.now();
  };
  note();
  for (const event of USER_AT_WORK) window.addEventListener(event, note, { capture: true, passive: true });
}

async function drawWaiting(): Promise<void> {
  // What comes while one is made has its turn too.
  for (const [id] of waiting) {
    while (!isQuiet()) await pause(LOOK_MS);
    const latest = waiting.get(id);
    waiting.delete(id);
    if (latest) await savePreview(id, latest).catch((error) => console.error(FAILED, error));
  }
}

function isQuiet(): boolean {
  const shapes = Math.max(...[...waiting.values()].map(({ elements }) => elements.length));
  const quietMs = Math.max(QUIET.leastMs, shapes * QUIET.msPerShape);
  return isHurried || !document.hasFocus() || performance.now() - (lastWork ?? 0) >= quietMs;
}

async function savePreview(previewId: string, drawing: Drawing): Promise<void> {
  const whiteboard = findBridge()?.whiteboard;
  if (!previewId || !whiteboard?.savePreview) return;
  const picture = await canvasToPngBlob(await drawSceneToCanvas(drawing, { scale: 2 }));
  const dataURL = await readAsDataUrl(picture);
  const answer = await whiteboard.savePreview(previewId, dataURL.slice(dataURL.indexOf(',') + 1));
  if (!answer.success) throw new Error(answer.error);
}
