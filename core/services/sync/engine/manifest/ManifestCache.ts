import { existsSync, renameSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { isRecord } from '../../../../../common/isRecord';
import type { SyncManifest } from '../../../../../common/types/sync/sync';
import { writeFileAtomic } from '../../../../utils/files/atomicFile';
import type { RecordMark } from '../../RecordMark';
import type { EngineLog } from '../EngineLog';
import { isValidManifest, noteMetaSignature } from './manifest';

/** While an index is being published, the cache is that index with all that is needed to go forwards or back. */
export interface CachedManifest extends SyncManifest {
  readonly _pendingCommit?: boolean;
  /** The remote index that it was built on. */
  readonly _pendingBase?: SyncManifest;
  /** The cache to keep once it is published. */
  readonly _pendingLocalCache?: SyncManifest;
  readonly _pendingPreviousCache?: SyncManifest | null;
}

/** What this device last synchronised with: the base against which both sides' changes are seen. */
export class ManifestCache {
  constructor(
    private readonly file: string,
    private readonly log: EngineLog,
    private readonly now: () => number,
    private readonly mark: RecordMark,
  ) {}

  isThere(): boolean {
    return existsSync(this.file);
  }

  /** Whether the database says which cache belongs to it. */
  isMarked(): boolean {
    return this.mark.isThere();
  }

  hasMarkOf(manifest: SyncManifest): boolean {
    return this.mark.fits(claimsOf(manifest));
  }

  /** Reads the file at each call. A damaged one is put aside and counts as none. */
  async loadLocalManifest(): Promise<CachedManifest | null> {
    if (!this.isThere()) return null;
    try {
      const value: unknown = JSON.parse(await readFile(this.file, 'utf8'));
      if (isValidManifest(value, this.now())) return value;
      this.log.info('[Manifest] 本地 cached manifest schema 校验失败，重命名为 .corrupt 以便诊断');
    } catch (error) {
      this.log.error('加载本地 manifest 失败', error);
    }
    this.putAside();
    return null;
  }

  async saveLocalManifest(manifest: CachedManifest): Promise<void> {
    try {
      this.mark.renew(claimsOf(manifest));
      await writeFileAtomic(this.file, toJson(manifest));
    } catch (error) {
      this.log.error('保存本地 manifest 失败', error);
      throw error;
    }
  }

  private putAside(): void {
    const aside = `${this.file}.corrupt.${this.now()}`;
    try {
      renameSync(this.file, aside);
      this.log.info(`[Manifest] 已将损坏的 cached manifest 重命名为 ${aside}`);
    } catch (error) {
      this.log.error('重命名损坏 manifest 失败', error);
    }
  }
}

/** What it says of the database. Who has written a text, and when the index was made, changes while that stays. */
function claimsOf({ files }: SyncManifest) {
  return Object.entries(files).map(([id, entry]) => [id, entry.h, entry.d, noteMetaSignature(entry)]);
}

const PIECE = 500_000;

/** In pieces: with many notes an index is megabytes long, and there may be four of them. */
async function* toJson(manifest: CachedManifest): AsyncGenerator<Uint8Array> {
  let text = '';
  for (const part of toParts(manifest, 3)) {
    text += part;
    if (text.length < PIECE) continue;
    yield Buffer.from(text);
    text = '';
  }
  yield Buffer.from(text);
}

/** What lies deeper comes in one part. */
function* toParts(value: unknown, depth: number): Generator<string> {
  if (depth === 0 || !isRecord(value)) return yield JSON.stringify(value, null, 2);
  const fields = Object.entries(value).filter(([, field]) => field !== undefined);
  for (const [position, [name, field]] of fields.entries()) {
    yield `${position === 0 ? '{' : ','}\n${JSON.stringify(name)}: `;
    yield* toParts(field, depth - 1);
  }
  yield fields.length === 0 ? '{}' : '\n}';
}
