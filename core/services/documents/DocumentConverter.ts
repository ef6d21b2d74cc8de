import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import { failAsDamaged } from './containers/failAsDamaged';
import { decodeHtml, htmlToMarkdown, mhtToMarkdown } from './htmlConverter';
import { EXT_KIND, SOURCE_LABELS } from './kinds';
import {
  binaryPptToMarkdown,
  binaryWordToMarkdown,
  csvToMarkdown,
  docxToMarkdown,
  epubToMarkdown,
  odfToMarkdown,
  pptxToMarkdown,
  rtfToMarkdown,
  spreadsheetToMarkdown,
  xmlSheetsToMarkdown,
} from './officeConverters';
import { pdfToMarkdown } from './pdfConverter';
import { type SniffedKind, sniff } from './sniff';
import { collapseBlankLines, ImageBudget, showHeldParts } from './textUtils';
import type { Converted, DocumentConversionInput, DocumentConversionResult, WithBudget } from './types';

interface Context extends WithBudget {
  readonly ext: string;
  readonly baseDir?: string;
}

type Converter = (bytes: Uint8Array, context: Context) => Converted | Promise<Converted>;

/** Each loads its libraries when it runs: imported at the top, they would all load when the program starts. */
const CONVERTERS: Readonly<Record<SniffedKind, Converter>> = {
  html: (bytes, { budget, baseDir, ext }) =>
    htmlToMarkdown(decodeHtml(bytes), { budget, baseDir, preferArticle: isWebPage(ext) }),
  mht: (bytes, { budget, ext }) => mhtToMarkdown(bytes, { budget, preferArticle: isWebPage(ext) }),
  docx: docxToMarkdown,
  'ole-word': binaryWordToMarkdown,
  xlsx: spreadsheetToMarkdown,
  ods: spreadsheetToMarkdown,
  'ole-sheet': spreadsheetToMarkdown,
  'xml-sheet': xmlSheetsToMarkdown,
  csv: (bytes, { ext }) => csvToMarkdown(bytes, ext),
  odt: odfToMarkdown,
  odp: odfToMarkdown,
  epub: epubToMarkdown,
  pptx: pptxToMarkdown,
  'ole-ppt': binaryPptToMarkdown,
  rtf: rtfToMarkdown,
  pdf: pdfToMarkdown,
};

/** Web systems export their reports as pages that are called Office files: nothing in them surrounds an article. */
function isWebPage(ext: string): boolean {
  return ['html', 'mht', undefined].includes(EXT_KIND.get(ext));
}

/** The titles of Office and PDF files are often left over from a template. */
const TITLED_TYPES = ['html', 'mht', 'epub'];

/** Converts on the calling thread. The content decides how a file is read, its extension what it is called. */
export async function convertDocument(input: DocumentConversionInput): Promise<DocumentConversionResult> {
  const bytes = new Uint8Array(input.buffer);
  const ext = path.extname(input.name).toLowerCase();
  const budget = new ImageBudget();
  const kind = await sniff(bytes, ext);
  const converted = await convert(kind, bytes, { budget, ext, baseDir: input.baseDir });
  const markdown = collapseBlankLines(showHeldParts(converted.markdown));
  if (!markdown) throw new Error('文件里没有可显示的内容');

  const sourceType = EXT_KIND.get(ext) ?? kind.replace(/^ole-/, '');
  return {
    title: TITLED_TYPES.includes(sourceType) ? (converted.title ?? '').trim() : '',
    markdown,
    sourceType,
    sourceLabel: SOURCE_LABELS.get(sourceType) ?? '文档',
    skippedImages: budget.skipped,
  };
}

async function convert(kind: SniffedKind, bytes: Uint8Array, context: Context): Promise<Converted> {
  try {
    return await CONVERTERS[kind](bytes, context);
  } catch (error) {
    // Endless nesting overflows the stack, and a wrong length leads a reader beyond the end of the bytes.
    // The libraries' own messages are in English, and say nothing to a reader.
    if (error instanceof RangeError || !/\p{Script=Han}/u.test(errorMessage(error))) failAsDamaged(error);
    throw error;
  }
}
