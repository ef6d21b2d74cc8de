import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { Errands } from '../../../common/Errands';
import { isRecord } from '../../../common/isRecord';
import type { UnsentWords } from '../../../common/types/system/unsentWords';
import { errorCode } from '../../utils/codedError';
import { writeFileAtomic } from '../../utils/files/atomicFile';

/** In the folder of the user's data. */
export const UNSENT_FILES = {
  pages: 'unsent-words.json',
  drafts: 'unsaved-drafts.json',
  replies: 'unfinished-replies.json',
} as const;

/** Of places that were emptied. The browser may still have old words there, but only until its next start. */
const MAX_EMPTIED = 100;

/**
 * Words that stand nowhere else yet: what was typed in the pages and not sent, which the browser keeps too but loses after its
 * disk was full, or in a file of their own the replies that the assistant is writing.
 */
export class UnsentWordsFile {
  private readonly words: Map<string, UnsentWords>;
  private readonly former: ReadonlySet<UnsentWords>;
  private readonly writes = new Errands();
  private nextWrite?: Promise<void>;

  constructor(private readonly file: string) {
    const stored = readWords(file);
    this.words = new Map(stored.map((words) => [words.key, words]));
    this.former = new Set(stored);
  }

  /** Those of earlier runs that no page has changed in this one. */
  getFormer(): readonly UnsentWords[] {
    return [...this.words.values()].filter((words) => this.former.has(words));
  }

  /** Settles when they are on the disk. Older words than those that are known change nothing. */
  async keep(words: UnsentWords): Promise<undefined> {
    if (!isUnsentWords(words)) throw new Error('草稿数据无效');
    if (words.at >= (this.words.get(words.key)?.at ?? 0)) {
      this.words.delete(words.key); // The latest stand last.
      this.words.set(words.key, words);
      this.forgetEmptied();
    }
    await this.write();
  }

  private forgetEmptied(): void {
    const emptied = [...this.words.values()].filter(({ text }) => text === '');
    for (const { key } of emptied.slice(0, -MAX_EMPTIED)) this.words.delete(key);
  }

  /** All that comes while the disk is busy shares the next write. */
  private write(): Promise<void> {
    this.nextWrite ??= this.writes.run(() => {
      this.nextWrite = undefined;
      return writeFileAtomic(this.file, JSON.stringify([...this.words.values()]), 0o600);
    });
    return this.nextWrite;
  }
}

/** All these files as they stand, for a search that must miss nothing, damaged ones included. */
export function readUnsentFiles(userDataFolder: string): readonly string[] {
  return Object.values(UNSENT_FILES)
    .map((name) => path.join(userDataFolder, name))
    .filter((file) => existsSync(file))
    .map((file) => readFileSync(file, 'utf8'));
}

function readWords(file: string): readonly UnsentWords[] {
  try {
    const stored: unknown = JSON.parse(readFileSync(file, 'utf8'));
    return Array.isArray(stored) ? stored.filter(isUnsentWords) : [];
  } catch (error) {
    if (errorCode(error) !== 'ENOENT') console.error('读取未发送的文字失败:', error);
    return [];
  }
}

function isUnsentWords(value: unknown): value is UnsentWords {
  if (!isRecord(value)) return false;
  return typeof value.key === 'string' && typeof value.text === 'string' && Number.isSafeInteger(value.at);
}
