import { existsSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../../../../common/errorMessage';
import type { SyncCategory } from '../../../../../common/types/sync/syncService';
import { writeFileAtomicSync } from '../../../../utils/files/atomicFile';
import { jsonOrNothing } from '../../../../utils/jsonOrNothing';
import { STATE_FILES } from '../../stateFiles';
import { isOn, type Pass } from '../Pass';
import { fetchFile, hasLocalCopy, isOnServer, localFile, sendFile } from './files';
import { extractAttachmentReferences, extractImageReferences } from './references';

// While pictures or attachments are switched off, notes travel without theirs. No later pass would look at those notes
// again, so the files follow once the category is back on.

const EXTRACT = { images: extractImageReferences, attachments: extractAttachmentReferences } as const;
type FileCategory = keyof typeof EXTRACT;

interface Failure {
  readonly fileId: string;
  readonly error: string;
}

/** The next pass brings the files of all notes into line. Other categories than those of files need nothing. */
export function noteSwitchedOn(userDataPath: string, category: SyncCategory): void {
  if (isFileCategory(category)) save(userDataPath, new Set([...load(userDataPath), category]));
}

/** Sends what only this device has, and fetches what only the server has. It replaces nothing. */
export async function exchangeFiles(pass: Pass): Promise<Failure[]> {
  const due = load(pass.userDataPath);
  const failures: Failure[] = [];
  for (const category of [...due].filter((one) => isOn(pass, one))) {
    const failed = await exchange(pass, findFiles(pass, category));
    if (failed.length === 0) due.delete(category);
    failures.push(...failed);
  }
  if (existsSync(fileOf(pass.userDataPath))) save(pass.userDataPath, due);
  return failures;
}

function findFiles(pass: Pass, category: FileCategory): Set<string> {
  const notes = isOn(pass, 'notes') ? [...pass.storage.getAllNotes(false).values()] : [];
  const todos = isOn(pass, 'todos') ? [...pass.storage.getAllTodos(false).values()] : [];
  const texts = [
    ...notes,
    ...todos.map(({ description }) => ({ content: description, note_type: 'markdown' })),
  ];
  return new Set(texts.flatMap(({ content, note_type }) => EXTRACT[category](content, note_type)));
}

async function exchange(pass: Pass, files: ReadonlySet<string>): Promise<Failure[]> {
  const failures: Failure[] = [];
  for (const file of files) {
    try {
      await exchangeFile(pass, file);
    } catch (error) {
      pass.log.error(`[Files] 补传或补取失败: ${file}`, error);
      failures.push({ fileId: file, error: `图片或附件仍待补全：${file}，${errorMessage(error)}` });
    }
  }
  return failures;
}

async function exchangeFile(pass: Pass, file: string): Promise<void> {
  const isHere = hasLocalCopy(pass, file);
  const isThere = await isOnServer(pass, file);
  // A link to a file that nobody has is the text's affair.
  if (isHere === isThere) return;
  if (isThere) await fetchFile(pass, file);
  else await sendFile(pass, file, localFile(pass, file));
}

function isFileCategory(category: unknown): category is FileCategory {
  return category === 'images' || category === 'attachments';
}

function load(userDataPath: string): Set<FileCategory> {
  const file = fileOf(userDataPath);
  const due = existsSync(file) ? jsonOrNothing(readFileSync(file, 'utf8')) : [];
  return new Set(Array.isArray(due) ? due.filter(isFileCategory) : []);
}

function save(userDataPath: string, due: ReadonlySet<FileCategory>): void {
  const file = fileOf(userDataPath);
  if (due.size > 0) writeFileAtomicSync(file, JSON.stringify([...due]));
  else rmSync(file, { force: true });
}

function fileOf(userDataPath: string): string {
  return path.join(userDataPath, STATE_FILES.switchedOn);
}
