/*
 * Turns one file of a known format into entries for the note service, or into a V1 export that is
 * handed on as such. The head of the file is checked first, then its text is read and goes down
 * the path of its format: JSON and CSV are parsed here, plain text and Markdown become a single
 * note. Parse errors of JSON and CSV become failure answers, while errors from reading the file
 * are thrown to the caller.
 */
import { beginsLikeText } from '../../../../common/decodeText';
import { errorMessage } from '../../../../common/errorMessage';
import { isRecord } from '../../../../common/isRecord';
import { describeMissing } from '../../../../common/markdown/describeMissing';
import { plainTextToMarkdown } from '../../../../common/markdown/plainText';
import { parseTags } from '../../../../common/parseTags';
import type { ImportedNote, NoteFileFormat } from '../../../../common/types/files/noteTransfer';
import type { ResultWith } from '../../../../common/types/result';
import { isFile } from '../../../utils/files/filePaths';
import { getFileTimes } from '../../../utils/files/fileTimes';
import { readHead } from '../../../utils/files/readHead';
import type { ImageService } from '../../images/ImageService';
import { nameOf } from '../importers/obsidian/FileTitles';
import { readMarkdownFile } from '../importers/readMarkdownFile';
import { findTitle } from '../outsideCode';
import { readTextFile } from '../readTextFile';
import { readCsvRecords } from './csvRecords';
import { isNote, readFields } from './foreignFields';
import { readV1Export, type V1Export } from './readV1Export';

/** The entries of a JSON file can be anything; the note service counts those that are no notes. */
type NotesFile = ResultWith<
  | {
      readonly notes: readonly unknown[];
      /** What the notes lack, in words for the user. */
      readonly leftOut?: string;
    }
  | { readonly v1: V1Export }
>;

const NO_TEXT = '这不是文本文件。恢复备份请用“从备份恢复”，其他文档请拖进主窗口';

/** Throws when the file can't be read, and answers a failure when it can't be understood. */
export async function readNotes(
  filePath: string,
  format: NoteFileFormat,
  images: Pick<ImageService, 'saveImage' | 'saveImageFromPath'>,
): Promise<NotesFile> {
  // A backup would be a note of millions of signs, which holds up every list. Reading tells what else is wrong.
  if ((await isFile(filePath)) && !beginsLikeText(await readHead(filePath)))
    return { success: false, error: NO_TEXT };
  // JSON.parse refuses a byte order mark, so it is cut off below for that format.
  const text = await readTextFile(filePath);
  if (format === 'json')
    return orFailure('JSON解析失败', () => readJson(JSON.parse(text.replace(/^\ufeff/, ''))));
  if (format === 'csv') return orFailure('CSV解析失败', () => readCsv(text));

  // These times come from the file; a creation time in a Markdown file's front matter replaces
  // created_at further down.
  const note = { category: 'default', ...(await getFileTimes(filePath)) };
  if (format === 'txt') {
    return {
      success: true,
      notes: [{ ...note, title: nameOf(filePath), content: plainTextToMarkdown(text), tags: [] }],
    };
  }
  const imported = await readMarkdownFile(text, filePath, images);
  const { content, created, tags } = imported;
  // An empty title is kept, as it marks an export of an untitled note. Only null leads on to a
  // title found in the content, and then to the file's name.
  const title = imported.title ?? ((await findTitle(content)) || nameOf(filePath));
  return {
    success: true,
    notes: [{ ...note, title, content, tags: tags ?? [], ...(created && { created_at: created }) }],
    leftOut: describeMissing(imported),
  };
}

function readJson(data: unknown): NotesFile {
  // One record is enough, and other entries stay in the list to be counted. An empty list, or one
  // like [1, 2], ends as invalid format.
  if (Array.isArray(data) && data.some(isRecord)) return { success: true, notes: data.map(readRecord) };
  if (isRecord(data)) {
    if (data.version === '1.0' && data.data) {
      // Its own orFailure catches the error first, so the user reads of the V1 format and not of
      // JSON.
      return orFailure('V1格式解析失败', () => ({ success: true, v1: readV1Export(data) }));
    }
    if (Array.isArray(data.notes)) return { success: true, notes: data.notes.map(readRecord) };
    // A lone object counts as a note only if one of its keys is a known name for a title or
    // content.
    if (isNote(Object.entries(data))) return { success: true, notes: [readRecord(data)] };
  }
  return { success: false, error: '无效的JSON数据格式' };
}

/** The program's own records hold more than users know of. */
function readRecord(note: unknown): unknown {
  if (!isRecord(note)) return note;
  // A record with a sync_id keeps all its fields and only has its tags parsed; others are matched
  // by field name.
  return note.sync_id ? { ...note, tags: parseTags(note.tags) } : readFields(Object.entries(note));
}

function readCsv(text: string): NotesFile {
  const [header, ...records] = readCsvRecords(text);
  // A header without records is a failure too.
  if (!header || records.length === 0) return { success: false, error: 'CSV文件格式无效' };
  const columns = header.map((name) => name.replaceAll('"', '').trim());
  const notes = records.map((fields, index): ImportedNote => {
    // A cell beyond the header gets an empty name and lands in the text: under "title,content",
    // the row "a,b,c" gives the content "b", a blank line and "c".
    const note = readFields(fields.map((value, column) => [columns[column] ?? '', value]));
    // Empty cells count as absent, so a first record with an empty title cell is named "导入笔记 1".
    return { ...note, title: note.title ?? `导入笔记 ${index + 1}` };
  });
  return { success: true, notes };
}

function orFailure(what: string, read: () => NotesFile): NotesFile {
  try {
    return read();
  } catch (error) {
    return { success: false, error: `${what}: ${errorMessage(error)}` };
  }
}
