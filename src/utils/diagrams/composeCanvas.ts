/*
 * Turns a request into a drawn canvas: the assistant answers with a design, which is read into a
 * spec, rendered to elements and image files, and serialized as scene content. noteToCanvasRequest
 * words such a request from a note. Each request goes through the bridge under its own id, so that
 * an abort can cancel just that chat.
 */
import { startOfText } from '../../../common/cutText';
import type { CanvasDesign } from '../../../common/types/ai/ai';
import type { WhiteboardElement } from '../../../common/types/notes/whiteboard';
import { requireBridge } from '../../api/bridge';
import { serializeWhiteboardContent } from '../whiteboards/whiteboardContent';
import { isAiCanvasSvgAllowed } from './canvasSvgPolicy';
import { CANVAS_DESIGN_TOKENS } from './elements/designTokens';
import type { ImageFiles } from './elements/types';
import { renderCanvasSpec } from './render/renderCanvasSpec';
import { readCanvasSpec } from './tree/readCanvasSpec';

const MAX_CONTENT = 30_000;
const TASK =
  '把下面这篇笔记的内容整理成一张清晰的画布：保留关键信息、结构和关系，选择最合适的呈现方式；只用笔记里有的内容，不编造。';

interface ComposedCanvas {
  readonly title?: string;
  readonly elements: readonly WhiteboardElement[];
  readonly files: ImageFiles;
  /** A scene that still holds its pictures: they have to be stored before it is. */
  readonly content: string;
}

export function noteToCanvasRequest({ title = '', content = '' } = {}): string {
  // Content of exactly 30,000 still passes whole. Longer content ends with a remark that tells the
  // assistant that the rest was left out.
  const body =
    content.length > MAX_CONTENT ? `${startOfText(content, MAX_CONTENT)}\n…（后面内容过长已省略）` : content;
  // An empty title drops out here, so no bare heading is sent.
  return [TASK, title && `笔记标题：${title}`, `笔记正文：\n${body}`].filter(Boolean).join('\n\n');
}

/** Has the assistant design a canvas, and renders it. Stores nothing. A stop throws an "AbortError". */
export async function composeCanvas(
  request: string,
  { signal }: { readonly signal?: AbortSignal } = {},
): Promise<ComposedCanvas> {
  const design = await askForDesign(request, signal);
  const spec = readCanvasSpec(design);
  if (!spec) throw new Error('AI 没有提交画布内容');
  const { elements, files } = await renderCanvasSpec(spec, { allowSvg: await isAiCanvasSvgAllowed() });
  const appState = { viewBackgroundColor: CANVAS_DESIGN_TOKENS.canvas, currentItemFontFamily: 2 };
  const content = serializeWhiteboardContent({ elements, appState, fileMap: files });
  return { title: design?.title, elements, files, content };
}

async function askForDesign(request: string, signal?: AbortSignal): Promise<CanvasDesign | undefined> {
  const { ai } = requireBridge();
  const id = `compose_${Date.now().toString(36)}_${Math.random().toString(36).slice(2, 6)}`;
  // Nobody awaits this promise, so a failed cancel has to end here as a warning.
  const stop = () => ai.cancelChat(id).catch((error) => console.warn('[composeCanvas] 停止失败:', error));

  // A signal that is already aborted fires no further event: without this check the chat would
  // start and the listener would never stop it.
  throwIfStopped(signal);
  signal?.addEventListener('abort', stop, { once: true });
  const answer = await ai
    .composeCanvas(id, request)
    .finally(() => signal?.removeEventListener('abort', stop));
  // A stop during the request wins over the answer that came back, even over a success.
  throwIfStopped(signal);
  if (!answer.success) throw new Error(answer.error || '画布生成失败');
  return answer.data;
}

function throwIfStopped(signal?: AbortSignal): void {
  if (signal?.aborted) throw Object.assign(new Error('已停止生成'), { name: 'AbortError' });
}
