/*
 * Turns Markdown into the serialized text of a scene by parsing it into blocks, laying these out
 * as elements and serializing the result. A failure in any of these steps is logged and reaches
 * the caller as one kind of error.
 */
import { errorMessage } from '../../../common/errorMessage';
import { debugLogger } from '../../utils/debugLogger';
import { serializeWhiteboardContent } from '../../utils/whiteboards/whiteboardContent';
import { layoutBlocksAsElements, type MarkdownImages } from './layoutBlocksAsElements';
import { parseMarkdownBlocks } from './parseMarkdownBlocks';

/** A scene that still holds its pictures: they have to be stored before it is. */
export function convertMarkdownToWhiteboard(markdown: string, images: MarkdownImages = {}): string {
  try {
    const blocks = parseMarkdownBlocks(markdown);
    const layout = layoutBlocksAsElements(blocks, images);
    debugLogger.log('[convertMarkdownToWhiteboard]', {
      blocks: blocks.length,
      elements: layout.elements.length,
    });
    return serializeWhiteboardContent(layout);
  } catch (error) {
    console.error('[markdownToWhiteboardConverter] 转换失败:', error);
    // The message repeats the reason for callers that show only that, and `cause` keeps the
    // original error with its stack.
    throw new Error(`Markdown 转换失败: ${errorMessage(error)}`, { cause: error });
  }
}
