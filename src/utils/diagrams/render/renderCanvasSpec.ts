import { errorMessage } from '../../../../common/errorMessage';
import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import { appendOffset, liveElements, START_OFFSET } from '../elements/geometry';
import type { ContentOffset, ImageFiles } from '../elements/types';
import { mermaidToWhiteboardElements } from '../mermaid/mermaidToWhiteboardElements';
import { applyCanvasPatch } from '../patch/applyCanvasPatch';
import { gatherFields } from '../tree/gatherFields';
import type { CanvasSpec } from '../tree/readCanvasSpec';
import { composeCanvasElements } from './composeCanvasElements';
import { prepareSvgNodes } from './svgNodes';

interface RenderOptions {
  readonly existingElements?: readonly WhiteboardElement[];
  /** Puts the new content to the right of the existing elements. */
  readonly append?: boolean;
  readonly allowSvg?: boolean;
}

export interface RenderedCanvas {
  /** The whole new scene for a patch, else the new elements only. */
  readonly elements: readonly WhiteboardElement[];
  /** The pictures that are new. */
  readonly files: ImageFiles;
  readonly warnings: readonly string[];
  /** True for a patch. */
  readonly replacesAll: boolean;
}

/** Changes neither the description nor the scene. An error is worded so that a model can correct itself. */
export async function renderCanvasSpec(
  { canvas, mermaid, patch }: Partial<CanvasSpec>,
  { existingElements, append = false, allowSvg = true }: RenderOptions = {},
): Promise<RenderedCanvas> {
  const live = liveElements(existingElements);
  if (patch) {
    if (live.length === 0) {
      throw new Error('目标画布是空的，没有可局部修改的元素；请改用 canvas 或 mermaid 生成内容');
    }
    return { ...applyCanvasPatch(live, patch, allowSvg), replacesAll: true };
  }

  const offset = append ? appendOffset(live) : START_OFFSET;
  const { elements, files } = mermaid
    ? await renderMermaid(mermaid, offset)
    : renderTree(canvas, offset, allowSvg);
  if (elements.length === 0) throw new Error('画布渲染结果为空，请检查内容');
  return { elements, files, warnings: [], replacesAll: false };
}

async function renderMermaid(source: string, offset: ContentOffset) {
  try {
    return await mermaidToWhiteboardElements(source, offset);
  } catch (error) {
    throw new Error(`Mermaid 渲染失败：${errorMessage(error)}`, { cause: error });
  }
}

function renderTree(canvas: unknown, offset: ContentOffset, allowSvg: boolean) {
  // Through JSON, so that a node which stands in the tree twice becomes two, each with its own picture.
  const copy = gatherFields(JSON.parse(JSON.stringify(canvas ?? null)));
  prepareSvgNodes(copy, allowSvg);
  return composeCanvasElements(copy, offset);
}
