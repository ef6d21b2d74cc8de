/*
 * Turns a note's Markdown into a whiteboard scene, either laid out directly or drawn by the
 * assistant with the note's pictures added beside. Both ways save the pending edits, take a
 * snapshot, read the pictures and end in writeScene, which stores the pictures and then writes the
 * note. A stored or inline picture that can't be read stops the conversion, while a web picture
 * falls back to its address.
 */
import { errorMessage } from '../../../common/errorMessage';
import { decodePercent } from '../../../common/markdown/decodePercent';
import { withTimeout } from '../../../common/withTimeout';
import { imageAPI } from '../../api/images/imageAPI';
import { extractImageSources } from '../../markdown/text/imageSources';
import { useStore } from '../../store/useStore';
import { debugLogger } from '../../utils/debugLogger';
import { measurePicture } from '../../utils/media/measurePicture';
import { saveCanvasImages } from '../../utils/whiteboards/canvasImages';
import { normalizeSceneElements } from '../../utils/whiteboards/normalizeSceneElements';
import {
  parseWhiteboardContent,
  serializeWhiteboardContent,
} from '../../utils/whiteboards/whiteboardContent';
import { whiteboardPreviewId } from '../../utils/whiteboards/whiteboardPreviewId';
import { renewPreview } from '../../utils/whiteboards/whiteboardPreviews';
import type { MarkdownImages } from '../../whiteboard/conversion/layoutBlocksAsElements';
import type { ConversionRequest } from './ConversionRequest';

const STORED_PICTURE = /^(?:zezar:\/\/|app:\/\/|images\/)/i;
const INLINE_PICTURE = /^data:image\/[^;,]+;base64,/;
const WEB_PICTURE = /^https?:/i;
const LONGEST_DOWNLOAD_MS = 15_000;

/** Lays the text out as a column. */
export async function toPlainWhiteboard(request: ConversionRequest): Promise<void> {
  const { content = '' } = await saveFirst(request);
  const sources = extractImageSources(content);
  const images = await readImages(sources);
  const { convertMarkdownToWhiteboard } = await import(
    '../../whiteboard/conversion/convertMarkdownToWhiteboard'
  );
  await writeScene(request, convertMarkdownToWhiteboard(content, images));
  debugLogger.log(`Markdown 转画布成功，处理了 ${sources.length} 张图片`);
}

/** Has the assistant design the canvas. It draws no photos, so those of the note follow beside its drawing. */
export async function toDesignedWhiteboard(request: ConversionRequest): Promise<void> {
  const note = await saveFirst(request);
  const { composeCanvas, noteToCanvasRequest } = await import('../../utils/diagrams/composeCanvas');
  // The pictures and the drawing are fetched side by side, and a failure of either rejects before
  // anything is written. The signal lets a cancelled request reach the assistant's work too.
  const [images, { content }] = await Promise.all([
    readImages(extractImageSources(note.content ?? '')),
    composeCanvas(noteToCanvasRequest(note), { signal: request.signal }),
  ]);
  const { addPicturesBeside } = await import('../../whiteboard/conversion/addPicturesBeside');
  await writeScene(request, addPicturesBeside(content, note.content, images));
  debugLogger.log('AI Markdown 转画布成功');
}

async function saveFirst(request: ConversionRequest) {
  debugLogger.log('MD转画布: 先保存当前内容...');
  if (request.editing.store.getState().isDirty) debugLogger.log('MD转画布: 检测到未保存的更改，立即保存');
  // Saving precedes the snapshot, so that the snapshot is taken after the latest edits have been
  // handed over.
  await request.editing.saveEdits();
  return request.takeSnapshot();
}

async function readImages(sources: readonly string[]): Promise<MarkdownImages> {
  const kinds = [STORED_PICTURE, INLINE_PICTURE, WEB_PICTURE];
  // Repeated sources are read once. An address of none of the three kinds, such as "photos/a.png",
  // is left out without an error.
  const wanted = [...new Set(sources)].filter((url) => kinds.some((kind) => kind.test(url)));
  try {
    // The keys are the sources as extracted, with any title still attached, and not the shortened
    // addresses that readImage works with.
    return Object.fromEntries(
      await Promise.all(wanted.map(async (url) => [url, await readImage(url)] as const)),
    );
  } catch (error) {
    throw new Error(`图片读取失败，原笔记已保留：${errorMessage(error)}`, { cause: error });
  }
}

async function readImage(source: string) {
  // For example, images/a.png "Cat" becomes images/a.png. The closing quote must match the opening
  // one and end the source.
  const address = source.replace(/\s+(["']).*\1$/, ''); // A title may follow it.
  if (WEB_PICTURE.test(address)) return downloadImage(address);
  const path = address.replace(/^(?:zezar|app):\/\/|\?.*/gi, '');
  const dataURL = INLINE_PICTURE.test(address) ? address : await imageAPI.getBase64(decodePercent(path));
  if (!dataURL) throw new Error('图片数据为空');
  return describeImage(dataURL);
}

/** One that the web doesn't give now leaves its address. */
async function downloadImage(address: string) {
  try {
    // The await matters: without it, a failure in describeImage would pass by the catch below.
    // Downloads get 15 seconds, so one slow server can't hold up the conversion for long.
    return await describeImage(
      await withTimeout(imageAPI.download(address), LONGEST_DOWNLOAD_MS, '下载图片超时'),
    );
  } catch {
    return { address };
  }
}

async function describeImage(dataURL: string) {
  // "data:image/webp;base64,..." gives image/webp. An address without a semicolon after its type
  // counts as image/png.
  const mimeType = /^data:([^;]+);/.exec(dataURL)?.[1] ?? 'image/png';
  return { dataURL, mimeType, size: await measurePicture(dataURL) };
}

/** The scene comes with its pictures inside. */
async function writeScene(request: ConversionRequest, sceneText: string): Promise<void> {
  const parsed = parseWhiteboardContent(sceneText);
  const { whiteboardStyle } = useStore.getState();
  const scene = { ...parsed, elements: normalizeSceneElements(parsed.elements, whiteboardStyle) };
  // Entries without a dataURL, such as web pictures kept as an address, have no bytes to store and
  // are left out.
  const pictures = Object.values(scene.fileMap).filter((file) => 'dataURL' in file);
  const files = Object.fromEntries(pictures.map((picture) => [picture.id, picture]));
  const fileMap = await saveCanvasImages(files);
  // The scene is written with the file map that saveCanvasImages answers, not with the inline
  // pictures it arrived with.
  await request.write(
    serializeWhiteboardContent({ ...scene, fileMap }),
    (error) => `保存失败: ${error || '未知错误'}`,
  );
  // The editor makes a preview only once something is changed.
  const note = request.editing.notes.findNote(request.noteId);
  // The preview gets the files with their data still inside. It isn't awaited, so the conversion
  // ends without waiting for it, and it is skipped when the note is no longer found.
  if (note) void renewPreview(whiteboardPreviewId(note), { ...scene, files });
}
