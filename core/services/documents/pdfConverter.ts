/*
 * Turns the text layer of a PDF into Markdown. Pages are read one after the other into lines, and
 * only then are body height, line gap and tables worked out, from the lines of all pages read.
 * These measures guide how each page is cut into blocks, which are joined at the end. The number
 * of pictures goes to the caller's budget, and the document is destroyed whether or not the work
 * succeeds.
 */
import type { PDFDocumentProxy } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { countPictures } from './pdf/countPictures';
import { drawnOnce } from './pdf/drawnOnce';
import { type FormField, withAnswers } from './pdf/formAnswers';
import { openPdf } from './pdf/openPdf';
import { findBodyHeight, findGapOfFew, findLineGap, pageBlocks, writeBlocks } from './pdf/pageBlocks';
import { type Line, pageLines } from './pdf/pageLines';
import { inReadingOrder } from './pdf/readingOrder';
import { findParts, type StructureNode, withParts } from './pdf/structure';
import { findTables } from './pdf/tables/findTables';
import { CJK } from './pdf/textPiece';
import { findTurn, turnPieces } from './pdf/turnPage';
import type { Converted, WithBudget } from './types';

const MAX_PAGES = 500;
/** For each page, the extractor goes through the structure of the whole file: that of a long table takes minutes. */
const MOST_WITH_STRUCTURE = 50;
/** A scan may carry its page numbers as text. */
const LEAST_CHARACTERS = 20;

/** The text layer, with headings and paragraphs as its geometry suggests them. */
export async function pdfToMarkdown(bytes: Uint8Array, { budget }: WithBudget): Promise<Required<Converted>> {
  // Stands before the try: when opening fails, there is no document to destroy.
  const document = await openPdf(bytes);
  try {
    const title = await readTitle(document);
    const pages = await readPages(document);
    const lines = pages.flatMap((page) => page.lines);
    const characters = lines.reduce((sum, { text }) => sum + text.replaceAll(' ', '').length, 0);
    // Spaces don't count, and exactly 20 characters pass.
    if (characters < LEAST_CHARACTERS) throw new Error('这个 PDF 没有可提取的文字（可能是扫描件或图片）');

    const bodyHeight = findBodyHeight(lines);
    // Chinese fonts can have one width, too, and some letters are typed like that.
    const hasCode = lines.filter(({ letterWidth }) => letterWidth).length < lines.length / 2;
    // A gap of 0 counts as none found, and the second measure steps in.
    const lineGap = findLineGap(lines) || findGapOfFew(lines);
    const tables = findTables(pages.map((page) => page.lines));
    const blocks = writeBlocks(
      pages.flatMap(({ lines: own, width }) =>
        pageBlocks(own, bodyHeight, { lineGap, width, hasCode, tables }),
      ),
    );
    if (document.numPages > MAX_PAGES)
      blocks.push(`> 共 ${document.numPages} 页，只转换了前 ${MAX_PAGES} 页`);
    // Comes after the check for text, so a file refused there adds nothing to the budget.
    budget.skipped += countPictures(bytes);
    return { title, markdown: blocks.join('\n\n') };
  } finally {
    await document.destroy();
  }
}

async function readTitle(document: PDFDocumentProxy): Promise<string> {
  // Metadata that can't be read costs the title, not the conversion.
  const info = (await document.getMetadata().catch(() => null))?.info;
  return info && 'Title' in info && typeof info.Title === 'string' ? info.Title.trim() : '';
}

interface Page {
  readonly lines: Line[];
  readonly width: number;
}

async function readPages(document: PDFDocumentProxy): Promise<Page[]> {
  const pages: Page[] = [];
  // With 50 pages the structure is still asked for, with 51 no longer; findParts then gets an
  // empty node.
  const hasStructure = document.numPages <= MOST_WITH_STRUCTURE;
  for (let number = 1; number <= Math.min(document.numPages, MAX_PAGES); number++) {
    const page = await document.getPage(number);
    const { items, styles } = await page.getTextContent({ includeMarkedContent: true });
    const structure: StructureNode | null = hasStructure
      ? await page.getStructTree().catch(() => null)
      : null;
    const texts = drawnOnce(withParts(items, findParts(structure ?? {})));
    // Many a Chinese font calls itself one of fixed width.
    const wide = new Set(texts.flatMap(({ str, fontName = '' }) => (CJK.test(str) ? fontName : [])));
    const pieces = texts.map((text) => {
      const { fontName = '' } = text;
      return { ...text, isFixed: styles[fontName]?.fontFamily === 'monospace' && !wide.has(fontName) };
    });
    const fields: readonly FormField[] = await page.getAnnotations();
    const degrees = findTurn(pieces);
    const [left = 0, bottom = 0, right = 0, top = 0] = page.view;
    // A view of 0 0 600 800 is 800 wide once its text is turned by 90 degrees.
    const width = degrees % 180 === 0 ? right - left : top - bottom;
    // The pieces are turned first, so that they are put in order as they are read. The fields come
    // as the page holds them, so the turn is handed on with them.
    pages.push({
      lines: pageLines(withAnswers(inReadingOrder(turnPieces(pieces, degrees)), fields, degrees)),
      width,
    });
    page.cleanup();
  }
  return pages;
}
