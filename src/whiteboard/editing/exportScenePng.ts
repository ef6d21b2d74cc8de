import { requireBridge } from '../../api/bridge';
import { notifyFailure } from '../../ui/notify/notify';
import { debugLogger } from '../../utils/debugLogger';
import { canvasToPngBlob } from '../../utils/media/canvasToPngBlob';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { drawSceneToCanvas } from '../../utils/whiteboards/drawSceneToCanvas';

/** The core asks the user where to. */
export async function exportScenePng(noteId: number, drawing: Drawing): Promise<void> {
  try {
    debugLogger.log('[WhiteboardEditor] 导出 PNG');
    const png = await canvasToPngBlob(await drawSceneToCanvas(drawing, { scale: 3 }));
    const picture = new Uint8Array(await png.arrayBuffer());
    const title = `whiteboard-${noteId}`;
    const answer = await requireBridge().notes.exportDocument({ format: 'png', title, picture });
    if (answer.success) debugLogger.log('[WhiteboardEditor] 导出 PNG 成功');
    else if (!answer.canceled) throw new Error(answer.error);
  } catch (error) {
    console.error('[WhiteboardEditor] 导出 PNG 失败', error);
    // Who has chosen a place and hears nothing takes the picture for saved.
    notifyFailure(error, '导出 PNG 失败');
  }
}
