import { descendants } from '../../../../utils/xml';
import { failAsDamaged } from '../../containers/failAsDamaged';
import { type ZipView, zipOf } from '../../containers/zip';
import { htmlToMarkdown } from '../../htmlConverter';
import { type ImageBudget, mimeOfName, showSigns, withMargins } from '../../textUtils';
import type { Converted, WithBudget } from '../../types';
import { xmlEntry } from '../archiveEntries';
import { diagramWords } from '../diagramWords';
import { relationships } from '../relationships';
import { closeGaps, FURTHER_STYLES } from './closeGaps';
import { type Comments, completeMarks, findComments, hideMarks, TEXT_PARTS } from './comments';
import { completeText, startLists } from './completeText';
import { hideStyles, withoutHiddenText } from './hidden';
import { InsertedFiles } from './InsertedFiles';
import { ListNumbers } from './listNumbers';
import { CODE_STYLES, markCode } from './markCode';
import { nameHeadings, styleHeadings } from './nameHeadings';
import { readMargins } from './readMargins';

/** The arrow from a note back to its mark. */
const WAY_BACK = /<a href="#[^"]*">↑<\/a>/g;

/** The beginning of a comment, all of which stand behind the text. */
const COMMENT = /<dt[^>]*>Comment (\[[^\]<]*\])<\/dt><dd>(?:<p>)?/g;

/** What follows the address in the field of a link, such as `\t "_blank"`. The library takes it for a part of the address. */
const LINK_SWITCHES = /(<a href="[^"]*?)&quot;(?:\s*\\l\s*&quot;([^"&]+))?[^"]*/g;

/** The usual looks of a link are no emphasis. */
const UNDERLINED_LINK =
  /<u>(<a [^>]*>(?:(?!<\/a>).)*<\/a>)<\/u>|(<a [^>]*>)<u>((?:(?!<\/[ua]>).)*)<\/u>(?=<\/a>)/g;

/** Blanks with a line below them, where a word is to be filled in. Around one in bold letters, that is done. */
const GAP = /(?<!<\/u><\/strong>)<u>(\s{3,}|\t+)<\/u>(?!<strong><u>)/g;

/** What the library leaves out unless it is told. Words before and behind a new page or column would run together. */
const MARKS = ['highlight => mark', 'u => u', "br[type='page'] => br", "br[type='column'] => br"];

export async function docxToMarkdown(
  bytes: Uint8Array,
  { budget }: WithBudget,
  isInserted = false,
): Promise<Converted> {
  const zip = await zipOf(bytes);
  const { default: mammoth } = await import('mammoth');
  const convertImage = mammoth.images.imgElement(async (image) => {
    // A picture that is missing, or only linked, does not cost the document.
    const contents = await image.readAsBuffer().catch(() => null);
    return { src: budget.dataUrl(contents, shownType(image.contentType)) ?? '' };
  });
  const numbers = new ListNumbers(
    await xmlEntry(zip, 'word/numbering.xml'),
    await xmlEntry(zip, 'word/styles.xml'),
  );
  const inserted = new InsertedFiles(
    zip,
    budget,
    isInserted ? undefined : (inner) => docxToMarkdown(inner, { budget }, true),
  );
  const { value } = await mammoth
    .convertToHtml(asOpenedFile(zip, numbers, budget, await findComments(zip), inserted), {
      convertImage,
      transformDocument: (document: object) => markCode(closeGaps(document)),
      styleMap: [
        'comment-reference => sup',
        ...MARKS,
        ...FURTHER_STYLES,
        ...CODE_STYLES,
        ...hideStyles((await zip.text('word/styles.xml')) ?? ''),
      ],
    })
    .catch(failAsDamaged);
  const html = startLists(hideMarks(value))
    .replace(WAY_BACK, '')
    .replace(UNDERLINED_LINK, '$1$2$3')
    .replace(GAP, (_whole, blanks: string) => '_'.repeat(Math.max(4, blanks.length)))
    .replace(LINK_SWITCHES, (_whole, link: string, part?: string) => link + (part ? `#${part}` : ''))
    .replace(COMMENT, '<p>批注 $1：');
  const { markdown } = await htmlToMarkdown(html, { budget, preferArticle: false });
  const text = inserted.show(markdown);
  const [title] = descendants(await xmlEntry(zip, 'docProps/core.xml'), 'title');
  return {
    title: title?.textContent?.trim() ?? '',
    // What stands above and below the pages of an inserted file has no place between two parts of the text.
    markdown: showSigns(isInserted ? text : withMargins(text, await readMargins(zip, budget))),
  };
}

/** Null for a drawing that no browser knows. Some files write "image/jpg" or "image/x-png". */
function shownType(contentType: string): string | null {
  const [name] = /[a-z]+(?=$|\+xml$)/i.exec(contentType) ?? [];
  return mimeOfName(`.${name}`);
}

/**
 * Given the bytes, the library would unpack them without a limit. It also takes an archive that is open already,
 * though its types know only paths and bytes; an empty path it passes over.
 */
function asOpenedFile(
  zip: ZipView,
  numbers: ListNumbers,
  budget: ImageBudget,
  comments: Comments,
  inserted: InsertedFiles,
) {
  async function readDrawing(part: string, attributes: string): Promise<readonly string[]> {
    const id = /\sr:dm="([^"]*)"/.exec(` ${attributes}`)?.[1];
    const diagram = id === undefined ? undefined : (await relationships(zip, part)).get(id);
    const words = diagram ? diagramWords(await xmlEntry(zip, diagram.path)) : [];
    // Each in a line of its own.
    return words.length > 0 ? ['', ...words, ''] : [budget.leaveOut()];
  }

  async function read(name: string, encoding?: string): Promise<string | Buffer> {
    const contents = encoding ? await zip.text(name) : await zip.read(name);
    if (contents === null) throw new Error(`文档里缺少 ${name}`);
    if (typeof contents === 'string' && name.endsWith('/styles.xml')) return nameHeadings(contents);
    const hasText = typeof contents === 'string' && TEXT_PARTS.test(name);
    if (!hasText) return contents;
    const readInPart = (drawing: string) => readDrawing(name, drawing);
    const shown = completeMarks(withoutHiddenText(await inserted.take(contents, name)), comments);
    return styleHeadings(await completeText(shown, numbers, readInPart));
  }
  return { path: '', file: { exists: zip.has, read } };
}
