import { errorMessage } from '../../../../common/errorMessage';
import { isRecord } from '../../../../common/isRecord';
import { parseTags } from '../../../../common/parseTags';
import type { ImportedNote, NoteFileFormat } from '../../../../common/types/files/noteTransfer';
import type { ResultWith } from '../../../../common/types/result';
import { stemOf } from '../../../utils/files/filePaths';
import { getFileTimes } from '../../../utils/files/fileTimes';
import { findFirstHeading } from '../outsideCode';
import { readTextFile } from '../readTextFile';
import { readCsvRecords } from './csvRecords';
import { readV1Export, type V1Export } from './readV1Export';

/** The entries of a JSON file can be anything; the note service counts those that are no notes. */
type NotesFile = ResultWith<{ readonly notes: readonly unknown[] } | { readonly v1: V1Export }>;

/** Throws when the file can't be read, and answers a failure when it can't be understood. */
export async function readNotes(filePath: string, format: NoteFileFormat): Promise<NotesFile> {
  const text = await readTextFile(filePath);
  if (format === 'json') return orFailure('JSON解析失败', () => readJson(JSON.parse(text)));
  if (format === 'csv') return orFailure('CSV解析失败', () => readCsv(text));

  const heading = format === 'md' ? await findFirstHeading(text) : undefined;
  const title = heading ?? stemOf(filePath);
  const note = { title, content: text, tags: [], category: 'default', ...(await getFileTimes(filePath)) };
  return { success: true, notes: [note] };
}

function readJson(data: unknown): NotesFile {
  if (isRecord(data)) {
    if (data.version === '1.0' && data.data) {
      return orFailure('V1格式解析失败', () => ({ success: true, v1: readV1Export(data) }));
    }
    if (Array.isArray(data.notes)) return { success: true, notes: data.notes.map(withTagList) };
    if ('title' in data || 'content' in data) return { success: true, notes: [withTagList(data)] };
  }
  return { success: false, error: '无效的JSON数据格式' };
}

function withTagList(note: unknown): unknown {
  return isRecord(note) ? { ...note, tags: parseTags(note.tags) } : note;
}

function readCsv(text: string): NotesFile {
  const [header, ...records] = readCsvRecords(text);
  if (!header || records.length === 0) return { success: false, error: 'CSV文件格式无效' };
  const columns = header.map((name) => name.replaceAll('"', '').trim().toLowerCase());
  const notes = records.map((fields, index): ImportedNote => {
    const read = (...names: string[]) => names.map((name) => fields[columns.indexOf(name)]).find(Boolean);
    return {
      title: read('title', '标题') ?? `导入笔记 ${index + 1}`,
      content: read('content', '内容') ?? '',
      tags: parseTags(read('tags', '标签')),
      category: read('category', '分类') ?? 'default',
      created_at: read('created_at', '创建时间'),
      updated_at: read('updated_at', '更新时间'),
    };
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
