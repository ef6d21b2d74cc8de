export { epubToMarkdown } from './office/epubToMarkdown';
export { odfToMarkdown } from './office/openDocument/odfToMarkdown';
export {
  csvToMarkdown,
  spreadsheetToMarkdown,
  xmlSheetsToMarkdown,
} from './office/sheets/spreadsheetToMarkdown';
export { binaryPptToMarkdown } from './office/slides/binaryPptToMarkdown';
export { pptxToMarkdown } from './office/slides/pptxToMarkdown';
export { binaryWordToMarkdown } from './office/word/binaryWordToMarkdown';
export { docxToMarkdown } from './office/word/docxToMarkdown';
export { rtfToMarkdown } from './rtf';
