/*
 * Draws a whiteboard as a PNG at three times its size and passes the bytes to the core's document
 * export. Drawing, encoding and export run as one long work of the kind 'export', whose result is
 * what `describeExport` makes of the core's answer.
 */
import { requireBridge } from '../../api/bridge';
import { describeExport } from '../../editor/export/describeExport';
import { runLongWork } from '../../store/longWork';
import { canvasToPngBlob } from '../../utils/media/canvasToPngBlob';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { drawSceneToCanvas } from '../../utils/whiteboards/drawSceneToCanvas';

/** The core asks the user where to. */
export function exportScenePng(noteId: number, drawing: Drawing): Promise<void> {
  return runLongWork('export', async () => {
    const png = await canvasToPngBlob(await drawSceneToCanvas(drawing, { scale: 3 }));
    const picture = new Uint8Array(await png.arrayBuffer());
    const title = `whiteboard-${noteId}`;
    return describeExport(await requireBridge().notes.exportDocument({ format: 'png', title, picture }));
  });
}
