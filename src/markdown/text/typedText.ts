/*
 * Sets up one `TypedText` with the block parser and the protection of code and math, and exports
 * its functions.
 */
import { TypedText } from '../../../common/markdown/typedText';
import { protectCodeAndMath } from '../normalise/protectCodeAndMath';
import { parseBlocks } from '../parseBlocks';

export const {
  toMarkdown: typedToMarkdown,
  fromMarkdown: markdownToTyped,
  withoutEscapes,
} = new TypedText({
  parseBlocks,
  protect: protectCodeAndMath,
});
