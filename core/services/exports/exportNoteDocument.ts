/*
 * Takes a prepared note, asks for a place to save it, and writes it there in the chosen format.
 * The format is looked up before the dialog opens, then one branch for each format produces the
 * file and answers only what is worth a warning. These remarks are spread into the successful
 * answer. An error thrown on the way, from the dialog to the last byte, is caught in one place and
 * becomes a failed answer, so the helpers throw freely. Several notes at once go through a ZIP
 * archive whose entries are made one after another.
 */
import {
  EXPORT_FORMATS,
  type NoteDocument,
  type NoteDocumentAnswer,
} from '../../../common/types/notes/noteDocument';
import { type DesktopWindow, getShell } from '../../shell';
import { writeFileAtomic } from '../../utils/files/atomicFile';
import { explainFailure } from '../externalFiles/explainFailure';
import { readDrawing } from '../transfer/exporters/obsidian/drawing';
import { NoteLinks } from '../transfer/exporters/obsidian/NoteLinks';
import { changeOutsideCode, toOtherPrograms } from '../transfer/outsideCode';
import { exportBundle } from './bundle/exportBundle';
import { listReferences } from './bundle/textReferences';
import { toBaseName, UniqueNames } from './fileNames';
import { tellOfPictures } from './tellOfPictures';
import { writeZip, type ZipEntry } from './writeZip';

/**
 * Keyed by unknown, so that whatever arrives as a format can be looked up, undefined included. A
 * format without an entry here is refused before the dialog opens.
 */
const FORMATS = new Map<unknown, { readonly extension: string; readonly name: string }>(
  Object.entries({ ...EXPORT_FORMATS, batch: { extension: 'zip', name: '笔记 ZIP' } }),
);

/** Here the printer ends a picture. */
const MAX_PICTURE_HEIGHT = 20_000;

/** Asks where to, and writes what the page has prepared. Whatever fails, a file that was there stays whole. */
export async function exportNoteDocument(
  document: NoteDocument | undefined,
  window: DesktopWindow,
): Promise<NoteDocumentAnswer> {
  const format = FORMATS.get(document?.format);
  if (!document || !format) return { success: false, error: `不支持的导出格式：${document?.format ?? ''}` };
  try {
    const { extension, name } = format;
    const { canceled, filePath } = await getShell().dialogs.showSaveDialog(
      {
        title: '导出笔记',
        defaultPath: `${toBaseName(document.title)}.${extension}`,
        filters: [{ name, extensions: [extension] }],
      },
      window,
    );
    // A closed dialog is no failure: the answer carries no error text.
    if (canceled || !filePath) return { success: false, canceled: true };
    // The await has to stay inside the try, or a failed write would reject instead of giving an
    // answer.
    return { success: true, filePath, ...(await write(document, filePath, window)) };
  } catch (error) {
    console.error('[note:export-document] 导出失败:', error);
    return { success: false, error: explainFailure(error) || '导出失败' };
  }
}

/** What there is to say beyond the success. */
type Remarks = Omit<Extract<NoteDocumentAnswer, { readonly success: true }>, 'success' | 'filePath'>;

async function write(document: NoteDocument, target: string, window: DesktopWindow): Promise<Remarks> {
  const { printer, screen } = getShell();
  switch (document.format) {
    case 'md':
      await writeFileAtomic(target, document.markdown ?? '');
      return tellOfFiles([document.markdown], '，可改为导出资料包');
    case 'html':
      await writeFileAtomic(target, document.html ?? '');
      return {};
    case 'pdf': {
      const { file, missingPictures } = await printer.toPdf(document.html ?? '');
      await writeFileAtomic(target, file);
      return remark(tellOfPictures(missingPictures));
    }
    case 'png': {
      // A PNG arrives either as a finished picture, which is written as it is, or as HTML that
      // still has to be printed.
      if ('picture' in document) {
        await writeFileAtomic(target, document.picture);
        return {};
      }
      // The screen that shows the window decides the sharpness. isCut needs the same factor to get
      // from the pixels of the file back to those of the page.
      const { scaleFactor } = screen.getDisplayMatching(window.getBounds());
      const { file, missingPictures } = await printer.toPng(document.html ?? '', scaleFactor);
      await writeFileAtomic(target, file);
      const cut = isCut(file, scaleFactor) && `笔记过长，图片只包含前 ${MAX_PICTURE_HEIGHT} 像素`;
      return remark(tellOfPictures(missingPictures), cut);
    }
    case 'bundle':
      return exportBundle(target, document);
    case 'batch':
      return exportBatch(target, document.documents);
  }
}

/**
 * Drops what is false, undefined or empty, so callers can pass conditions directly. With nothing
 * left there is no warning key at all.
 */
function remark(...remarks: readonly (string | false | undefined)[]): Remarks {
  const told = remarks.filter(Boolean);
  return told.length > 0 ? { warning: told.join('；') } : {};
}

/** Markdown only names its pictures and attachments. */
function tellOfFiles(texts: readonly (string | null | undefined)[], advice = ''): Remarks {
  // The set counts a file once, however often it is named: `images/a.png` and `./images/a.png`
  // give the same path, so the size is 1.
  const { size } = new Set(texts.flatMap((text) => listReferences(text ?? '')));
  return size > 0 ? { warning: `文中的 ${size} 个图片或附件不在其中${advice}` } : {};
}

/** The height stands in the header of a PNG file. To unpack such a picture would take long. */
function isCut({ buffer, byteOffset }: Uint8Array, scaleFactor: number): boolean {
  // Before the height come 8 bytes of signature, 4 of length, 4 of chunk type and 4 of width,
  // which makes 20. The byteOffset matters, as the array may be a view into a larger buffer. At a
  // factor of 2, 40,000 rows are 20,000 on the page, more than 19,999, and count as cut; 30,000
  // rows are 15,000 and don't.
  return new DataView(buffer, byteOffset).getUint32(20) / scaleFactor > MAX_PICTURE_HEIGHT - 1;
}

type BatchDocuments = Extract<NoteDocument, { readonly format: 'batch' }>['documents'];

/** One file for each note: texts as Markdown, and whiteboards with their pictures inside. */
async function exportBatch(target: string, documents: BatchDocuments | undefined): Promise<Remarks> {
  if (!documents?.length) throw new Error('未选择笔记');
  const names = new UniqueNames();
  let missing = 0;
  // Runs only while the archive is written, and adds to `missing` each time.
  const drawBoard = async (content: string) => {
    // One that is empty or damaged goes as it is.
    const drawing = await readDrawing(content).catch(() => undefined);
    missing += drawing?.missing ?? 0;
    return drawing?.text ?? content;
  };
  // All names are settled before any text is written, as a link can lead to a note further down.
  // Two notes titled "a" become "a.md" and "a (2).md". For links, a note's place drops ".md",
  // while a whiteboard keeps its extension.
  const files = documents.map(({ title, content, note_type }) => {
    const isBoard = note_type === 'whiteboard';
    const name = names.take(`${toBaseName(title)}.${isBoard ? 'excalidraw' : 'md'}`);
    const place = name.replace(/\.md$/, '');
    return { title, content: content ?? '', isBoard, name, place, sync_id: '', updated_at: '' };
  });
  // A title such as "3/5" is no name of a file.
  const links = new NoteLinks(files);
  const writeText = async (content: string) =>
    changeOutsideCode(await toOtherPrograms(content), (text) => links.toFiles(text));
  const entries = files.map(
    ({ name, content, isBoard }): ZipEntry => ({
      name,
      make: () => (isBoard ? drawBoard(content) : writeText(content)),
    }),
  );
  await writeZip(target, entries);
  // Whiteboards are left out, as their pictures travel inside them.
  const texts = documents.filter(({ note_type }) => note_type !== 'whiteboard').map(({ content }) => content);
  const { warning } = tellOfFiles(texts);
  // `missing` is final only here, after writeZip has made every entry.
  return remark(warning, missing > 0 && `画布中有 ${missing} 张图片未找到`);
}
