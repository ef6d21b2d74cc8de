/*
 * Finds the embedding models on disk, downloads them and withdraws damaged ones. Whether a model
 * is installed is read from the files each time, so there is no list to keep in step. The user's
 * download and the base model's run independently, each with its own abort signal, but fetch
 * through the same method. Changes are announced by a callback without data, after which the
 * listener reads the progress itself.
 */
import { existsSync } from 'node:fs';
import { rename } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../../common/errorMessage';
import type { MemoryEngineStatus } from '../../../../common/types/ai/memoryEngine';
import { downloadModelFiles } from '../../inference/downloadModelFiles';
import { EMBEDDING_MODELS } from './modelTable';

export type ModelDownload =
  | { readonly success: true; readonly alreadyInstalled?: true }
  | { readonly success: false; readonly cancelled: true };

const CONFIG = 'config.json';
const WEIGHTS = 'onnx/model_quantized.onnx';
/** The weights last: with them a model counts as installed. */
const FILES = [CONFIG, 'tokenizer_config.json', 'tokenizer.json', WEIGHTS];
/**
 * The least time between two reports while bytes come in.
 */
const REPORT_GAP_MS = 300;

type Progress = NonNullable<MemoryEngineStatus['download']>;

interface ModelRoots {
  /** Beside the program, for whoever ships it with models. */
  readonly bundled: string;
  /** Where downloads go. */
  readonly user: string;
}

/** The models' files on this computer. */
export class ModelLibrary {
  /**
   * Set while the user's download runs, which also keeps a second one from starting.
   */
  private chosen?: { progress: Progress; readonly abort: AbortController };
  private readonly closing = new AbortController();
  private unasked?: Promise<void>;

  constructor(
    private readonly roots: ModelRoots,
    private readonly onProgress: () => void,
    private readonly headerTimeoutMs?: number,
  ) {}

  /** Of the download that the user asked for. */
  get progress(): Progress | null {
    return this.chosen?.progress ?? null;
  }

  findRoot(modelId: string): string | undefined {
    // The bundled folder wins when both have the model. Config and weights must lie in the same
    // root.
    return [this.roots.bundled, this.roots.user].find((root) =>
      [CONFIG, WEIGHTS].every((file) => existsSync(path.join(root, modelId, file))),
    );
  }

  async download(modelId: string): Promise<ModelDownload> {
    const model = EMBEDDING_MODELS.get(modelId);
    if (!model || model.bundled) throw new Error('该模型无需下载');
    if (this.findRoot(modelId)) return { success: true, alreadyInstalled: true };
    // Nothing is awaited between this test and setting the field, so two calls cannot both get
    // through.
    if (this.chosen) throw new Error('已有模型正在下载');

    // The total comes from the table, not from the server: a size of 100 makes 104857600 bytes.
    const chosen = {
      progress: { modelId, loaded: 0, total: model.sizeMB * 2 ** 20 },
      abort: new AbortController(),
    };
    this.chosen = chosen;
    this.onProgress();
    let reportedAt = performance.now();
    try {
      await this.fetchFiles(modelId, chosen.abort.signal, (count) => {
        // A new object takes the old one's place, so progress handed out earlier doesn't change
        // under its reader.
        chosen.progress = { ...chosen.progress, loaded: chosen.progress.loaded + count };
        if (performance.now() - reportedAt <= REPORT_GAP_MS) return;
        reportedAt = performance.now();
        this.onProgress();
      });
      return { success: true };
    } catch (error) {
      // After a cancel, whatever error the download ended with counts as the cancel and not as a
      // failure.
      if (chosen.abort.signal.aborted) return { success: false, cancelled: true };
      throw error;
    } finally {
      // Cleared before the report, so that the listener already reads null. This holds after
      // success, failure and cancel alike.
      this.chosen = undefined;
      this.onProgress();
    }
  }

  /** Not the user's download: it doesn't stand in the way of theirs, and they cannot cancel it. */
  fetchBaseModel(modelId: string): Promise<void> {
    // Calls during a fetch share its promise, whichever model they name. The field is emptied even
    // after a failure, so a later call tries again.
    this.unasked ??= this.fetchFiles(modelId, this.closing.signal).finally(() => {
      this.unasked = undefined;
    });
    return this.unasked;
  }

  /** Turns a downloaded model back into an unfinished download: as an installed one it could never be fetched anew. */
  async setAside(modelId: string): Promise<void> {
    // Only a model found in the user's folder is touched; a bundled one stays as it is.
    if (this.findRoot(modelId) !== this.roots.user) return;
    const weights = path.join(this.roots.user, modelId, WEIGHTS);
    // Without its weights findRoot no longer counts the model as installed. If renaming fails,
    // that is only logged.
    await rename(weights, `${weights}.part`).catch((error) =>
      console.warn('[Mem0] Damaged model stays:', errorMessage(error)),
    );
    this.onProgress();
  }

  cancelDownload(): void {
    this.chosen?.abort.abort();
  }

  close(): void {
    // The user's download has its own controller, so both have to be aborted. The closing signal
    // stays aborted for good.
    this.cancelDownload();
    this.closing.abort();
  }

  private async fetchFiles(modelId: string, signal: AbortSignal, onBytes?: (count: number) => void) {
    await downloadModelFiles({
      modelId,
      files: FILES,
      folder: path.join(this.roots.user, modelId),
      signal,
      onBytes,
      headerTimeoutMs: this.headerTimeoutMs,
    });
    console.log('[Mem0] Model downloaded:', modelId);
  }
}
