import { holdsBlocks } from '../../markdown/paste/html/blockElements';
import { parseShownHtml } from '../../markdown/paste/html/clipboardHtmlToMarkdown';
import { isCopiedFromEditor, restoreAppAddress } from '../../markdown/paste/html/ownMarkup';
import { textWithBreaks } from '../../markdown/paste/html/textWithBreaks';
import { isTableRow, isTableSeparator } from '../../utils/previews/markdownBlocks';
import { parseMarkdownBlocks } from '../conversion/parseMarkdownBlocks';

/** What is pasted or dropped from a web page or a note. */
export interface PastedPage {
  /** Empty where it shows nothing but pictures. */
  readonly words: string;
  /** Their addresses. */
  readonly pictures: readonly string[];
}

export function readPage({ html, plain }: Readonly<Record<'html' | 'plain', string>>): PastedPage {
  const content = parseShownHtml(html);
  const pictures = [...content.querySelectorAll('img')]
    .map((image) => image.dataset.storedSrc ?? restoreAppAddress(image.getAttribute('src') ?? ''))
    .filter((address) => address !== '' && !isOtherFile(address));
  const seen = readSeen(content);
  if (isCopiedFromEditor(html)) {
    const isSource = withoutBlanks(plain) !== withoutBlanks(seen);
    return { words: isSource ? readSource(plain) : plain, pictures };
  }
  // The plain text would also name the pictures.
  return { words: pictures.length > 0 || plain.trim() === '' ? seen : plain, pictures };
}

/** Recordings and attachments stand in a note like pictures do. */
function isOtherFile(address: string): boolean {
  return /^(?:app:\/\/)?(?:attachments|audio)\//.test(address);
}

function readSeen(content: DocumentFragment): string {
  const cells: Iterable<Node> = content.querySelectorAll(':is(td, th) + :is(td, th)');
  for (const cell of cells) if (!holdsBlocks(cell)) cell.insertBefore(new Text('\t'), cell.firstChild);
  return textWithBreaks(content, '\n').replace(/ {2,}/g, ' ').trim();
}

/** Notes are copied as their Markdown, which nobody reads on a board. */
function readSource(markdown: string): string {
  const lines = parseMarkdownBlocks(markdown, { wordsOnly: true }).map((block) => {
    if (block.type === 'image') return isOtherFile(block.url) ? block.alt : '';
    if (block.type === 'divider' || isTableSeparator(block.text)) return '';
    // As cells from a spreadsheet.
    return isTableRow(block.text) ? block.text.trim().slice(1, -1).trim() : block.text;
  });
  return lines.filter((line) => line !== '').join('\n');
}

function withoutBlanks(text: string): string {
  return text.replace(/\s+/g, '');
}
