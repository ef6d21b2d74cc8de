/*
 * Appends the pictures found in a Markdown text to a stored scene: they are parsed out, laid out
 * as a column of their own, shifted by an offset taken from the scene's elements, and serialized
 * together with them.
 */
import { appendOffset } from '../../utils/diagrams/elements/geometry';
import {
  parseWhiteboardContent,
  serializeWhiteboardContent,
} from '../../utils/whiteboards/whiteboardContent';
import { translateElementsTo } from '../scene/placeElements';
import { layoutBlocksAsElements, type MarkdownImages } from './layoutBlocksAsElements';
import { parseMarkdownBlocks } from './parseMarkdownBlocks';

/** The scene with the pictures of a text in a column to its right. */
export function addPicturesBeside(
  sceneText: string,
  markdown: string | undefined,
  images: MarkdownImages,
): string {
  const pictures = parseMarkdownBlocks(markdown).filter(({ type }) => type === 'image');
  const { elements, fileMap } = layoutBlocksAsElements(pictures, images);
  // Pictures missing from `images` yield no element. With none left, the scene goes back
  // unchanged, without being parsed or rewritten.
  if (elements.length === 0) return sceneText;
  const scene = parseWhiteboardContent(sceneText);
  const { offsetX, offsetY } = appendOffset(scene.elements);
  return serializeWhiteboardContent({
    ...scene,
    elements: [...scene.elements, ...translateElementsTo(elements, offsetX, offsetY)],
    fileMap: { ...scene.fileMap, ...fileMap },
  });
}
