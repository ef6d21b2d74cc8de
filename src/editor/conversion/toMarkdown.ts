/*
 * Turns the scene of the open whiteboard into Markdown text and writes it through the conversion
 * request. Pending saves are flushed and a snapshot is taken before the scene is read, and the
 * scene is read again after its pictures are stored, so a change made meanwhile stops the
 * conversion before anything is written to the note. A picture that can't be loaded or decoded
 * stops it as well.
 */
import { requireBridge } from '../../api/bridge';
import { imageAPI } from '../../api/images/imageAPI';
import { normalizeEditorMarkdown } from '../../markdown/normalise/normalizeEditorMarkdown';
import { decodeDataUrl } from '../../markdown/paste/pictures/decodeDataUrl';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { TYPE_CONVERTING_EVENT } from '../../utils/whiteboards/typeConverting';
import type { BoardImage } from '../../whiteboard/conversion/convertWhiteboardToMarkdown';
import type { WhiteboardHandle } from '../../whiteboard/useWhiteboardHandle';
import type { ConversionRequest } from './ConversionRequest';

export type SceneReader = Pick<WhiteboardHandle, 'isLoaded' | 'getSceneContent'>;

/** Writes the texts and pictures of the open whiteboard down. */
export async function toMarkdown(request: ConversionRequest, board: SceneReader): Promise<void> {
  await flushEditorSaves();
  request.takeSnapshot();
  if (!board.isLoaded()) throw new Error('画布尚未加载完成，请稍后重试');
  const scene = await board.getSceneContent();
  if (!scene) throw new Error('无法读取画布内容，原画布已保留');

  const text = await writeDown(scene);
  // Scenes are compared as whole strings. Storing pictures takes time, and an edit made during it
  // would be missing from the text.
  if ((await board.getSceneContent()) !== scene) throw new Error('转换期间画布已修改，请重新发起转换');

  const announce = (active: boolean) =>
    window.dispatchEvent(
      new CustomEvent(TYPE_CONVERTING_EVENT, { detail: { noteId: request.noteId, active } }),
    );
  announce(true);
  // The closing event goes out after a failed write too; otherwise its listeners would take the
  // note as still converting.
  await request.write(text, (error) => error || '保存失败，请重试').finally(() => announce(false));
}

async function writeDown(scene: string): Promise<string> {
  const { convertWhiteboardToMarkdown, imagePlaceholder } = await import(
    '../../whiteboard/conversion/convertWhiteboardToMarkdown'
  );
  const { markdown, imageMap } = convertWhiteboardToMarkdown(scene);
  let text = normalizeEditorMarkdown(markdown);
  for (const [fileName, image] of Object.entries(imageMap)) {
    // A picture may stand in several places, so each occurrence of its placeholder gets the stored
    // path.
    text = text.replaceAll(imagePlaceholder(fileName), await storeImage(fileName, image));
  }
  return text;
}

/** Answers its path among the pictures of texts. */
async function storeImage(fileName: string, { dataURL, sourceFileName }: BoardImage): Promise<string> {
  // Data inside the scene wins; a picture without it is loaded by its source file name, if it has
  // one.
  const data = dataURL || (sourceFileName && (await loadBoardImage(sourceFileName)));
  const picture = data && decodeDataUrl(data);
  if (!picture) throw new Error(`图片尚未就绪，原画布已保留：${fileName}`);
  return imageAPI.saveFromBuffer(picture.buffer, fileName);
}

async function loadBoardImage(fileName: string): Promise<string | undefined> {
  const answer = await requireBridge().whiteboard.loadImage(fileName);
  if (!answer.success) throw new Error(answer.error || '画布图片读取失败');
  return answer.data;
}
