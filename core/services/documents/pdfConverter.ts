import type { PDFDocumentProxy } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { countPictures } from './pdf/countPictures';
import { type FormField, withAnswers } from './pdf/formAnswers';
import { openPdf } from './pdf/openPdf';
import { findBodyHeight, findLineGap, pageBlocks } from './pdf/pageBlocks';
import { type Line, pageLines } from './pdf/pageLines';
import { findTurn, turnPieces } from './pdf/turnPage';
import type { Converted, WithBudget } from './types';

const MAX_PAGES = 500;
/** A scan may carry its page numbers as text. */
const LEAST_CHARACTERS = 20;

/** The text layer, with headings and paragraphs as its geometry suggests them. */
export async function pdfToMarkdown(bytes: Uint8Array, { budget }: WithBudget): Promise<Required<Converted>> {
  const document = await openPdf(bytes);
  try {
    const title = await readTitle(document);
    const pages = await readPages(document);
    const lines = pages.flat();
    const characters = lines.reduce((sum, { text }) => sum + text.replaceAll(' ', '').length, 0);
    if (characters < LEAST_CHARACTERS) throw new Error('这个 PDF 没有可提取的文字（可能是扫描件或图片）');

    const bodyHeight = findBodyHeight(lines);
    const lineGap = findLineGap(lines);
    const blocks = pages.flatMap((page) => pageBlocks(page, bodyHeight, lineGap));
    if (document.numPages > MAX_PAGES)
      blocks.push(`> 共 ${document.numPages} 页，只转换了前 ${MAX_PAGES} 页`);
    budget.skipped += countPictures(bytes);
    return { title, markdown: blocks.join('\n\n') };
  } finally {
    await document.destroy();
  }
}

async function readTitle(document: PDFDocumentProxy): Promise<string> {
  const info = (await document.getMetadata().catch(() => null))?.info;
  return info && 'Title' in info && typeof info.Title === 'string' ? info.Title.trim() : '';
}

async function readPages(document: PDFDocumentProxy): Promise<Line[][]> {
  const pages: Line[][] = [];
  for (let number = 1; number <= Math.min(document.numPages, MAX_PAGES); number++) {
    const page = await document.getPage(number);
    const { items } = await page.getTextContent();
    const pieces = items.filter((item) => 'str' in item);
    const fields: readonly FormField[] = await page.getAnnotations();
    const degrees = findTurn(pieces);
    pages.push(pageLines(withAnswers(turnPieces(pieces, degrees), fields, degrees)));
    page.cleanup();
  }
  return pages;
}
