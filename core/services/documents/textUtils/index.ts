export { decodeWith } from '../../../../common/decodeText';
export { escapeInline, escapeLine } from '../../../../common/markdown/plainText';
export { showBoxes, showSigns } from './boxes';
export { CODEPAGES, decodeBuffer } from './decoding';
export { holdFormula, holdLink, showHeldParts, withoutLinks } from './heldParts';
export {
  IMAGE_MIME,
  ImageBudget,
  LEFT_OUT,
  MAX_IMAGE_BYTES,
  MAX_IMAGES_TOTAL,
  mimeOfName,
} from './images';
export { type Margins, PAGE_SIGN, withMargins } from './margins';
export { labelComments, noteMark, textWithNotes, withNotes } from './notes';
export { PiecedText } from './PiecedText';
export { collapseBlankLines, textToMarkdown } from './plainText';
export { RESULT, readReading, showReadings } from './readings';
export { markdownTable, plainTextTable } from './tables';
