import { createHash } from 'node:crypto';
import { readFileSync, renameSync, rmSync } from 'node:fs';
import path from 'node:path';
import { isRecord } from '../../../common/isRecord';
import type { ExternalDraft, StoredExternalDraft } from '../../../common/types/files/externalFile';
import { errorCode } from '../../utils/codedError';
import { writeFileAtomicSync } from '../../utils/files/atomicFile';
import { getUserDataPath } from '../../utils/files/userDataPath';

const MAX_DRAFT_BYTES = 80 * 1024 * 1024;

/** Unsaved edits of files from outside, one file for each: they survive a crash, and the outside file stays as it is. */
export class ExternalFileDraftStore {
  constructor(
    private readonly folder?: string,
    private readonly now = Date.now,
  ) {}

  /** Where the draft of a file from outside lies. */
  file(filePath: string): string {
    const name = createHash('sha256').update(path.resolve(filePath)).digest('hex');
    // Asked at each call: the store is made before the program knows its data folder.
    return path.join(this.folder ?? path.join(getUserDataPath(), 'external-file-drafts'), `${name}.json`);
  }

  /** Null when there is none; fails when it is damaged. */
  read(filePath: string): StoredExternalDraft | null {
    const text = readIfPresent(this.file(filePath));
    if (text === null) return null;
    const draft: unknown = JSON.parse(text);
    if (!isStoredDraft(draft, path.resolve(filePath))) throw new Error('恢复草稿格式异常，已保留原始草稿');
    return draft;
  }

  /** Puts a damaged draft where no other one overwrites it, and answers where. */
  quarantine(filePath: string): string {
    const file = this.file(filePath);
    const kept = `${file}.corrupt-${this.now()}`;
    renameSync(file, kept);
    return kept;
  }

  stage(filePath: string, draft: ExternalDraft): { readonly token: string } {
    const fault = findFault(draft);
    if (fault) throw new Error(fault);
    const text = JSON.stringify({ ...draft, path: path.resolve(filePath), savedAt: this.now() });
    if (Buffer.byteLength(text) > MAX_DRAFT_BYTES) throw new Error('草稿超过大小限制');
    writeFileAtomicSync(this.file(filePath), text, { mode: 0o600 });
    return { token: draft.token };
  }

  /** Leaves a newer draft alone: a save may end when the user has typed on. */
  clear(filePath: string, token: string): void {
    if (this.read(filePath)?.token === token) rmSync(this.file(filePath), { force: true });
  }
}

function readIfPresent(file: string): string | null {
  try {
    return readFileSync(file, 'utf8');
  } catch (error) {
    if (errorCode(error) === 'ENOENT') return null;
    throw error;
  }
}

function isStoredDraft(draft: unknown, filePath: string): draft is StoredExternalDraft {
  return isRecord(draft) && draft.path === filePath && findFault(draft) === null;
}

/** What keeps a draft from being restored, told to the user. */
function findFault(draft: unknown): string | null {
  if (!isRecord(draft) || !draft.token || typeof draft.token !== 'string') return '草稿数据无效';
  if (typeof draft.baseRevision !== 'string') return '草稿数据无效';
  if (draft.format === 'whiteboard') {
    const { scene } = draft;
    return isRecord(scene) && Array.isArray(scene.elements) && scene.files ? null : '白板草稿不完整';
  }
  const isText = draft.format === 'markdown' || draft.format === 'text';
  return isText && typeof draft.text === 'string' ? null : '文本草稿无效';
}
