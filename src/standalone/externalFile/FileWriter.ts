import type { StoreApi } from 'zustand/vanilla';
import { errorMessage } from '../../../common/errorMessage';
import type {
  ExternalDraft,
  ExternalFile,
  ExternalFileWritten,
  ExternalWhiteboard,
  ExternalWriteOptions,
} from '../../../common/types/files/externalFile';
import { requireData } from '../../api/requireData';
import { notifySuccess, notifyWithAction } from '../../ui/notify/notify';
import { type FileState, isDirty } from './fileState';
import type { RecoveryDrafts } from './RecoveryDrafts';
import { readCanvas, type SceneCanvas, sceneFingerprint, snapshotWhiteboardScene } from './whiteboardScene';

const NOT_SAVED = '保存失败';

/** Writes the edits back, and remembers what the file must still be for that. */
export class FileWriter {
  /** The save that is under way. It answers whether everything was saved. */
  running: Promise<boolean> | null = null;
  expectedRevision = '';
  /** The fingerprint of the whiteboard as the file holds it. */
  baseline: string | null = null;
  private expectedMtime = 0;

  constructor(
    private readonly path: string,
    private readonly store: StoreApi<FileState>,
    private readonly canvas: { readonly current: SceneCanvas | null },
    private readonly drafts: RecoveryDrafts,
    /** Where the edits can go instead. */
    private readonly importAsNote: () => void,
  ) {}

  /** Restored edits began with an older file, maybe: saving them then meets a conflict. */
  startFrom(file: ExternalFile, restored: ExternalDraft | null): void {
    this.expectedMtime = file.modifiedAt;
    this.expectedRevision = restored?.baseRevision ?? file.revision;
    this.baseline = restored && file.format === 'whiteboard' ? sceneFingerprint(file.whiteboard) : null;
  }

  async save(force: boolean): Promise<boolean> {
    if (!this.running && !isDirty(this.store.getState())) return true;
    this.running ??= this.writeUntilClean(force).finally(() => {
      this.running = null;
      this.store.setState({ isSaving: false });
    });
    return this.running;
  }

  /** What is typed during one pass goes into the next. The user's leave to overwrite holds for the first only. */
  private async writeUntilClean(force: boolean): Promise<boolean> {
    this.store.setState({ isSaving: true });
    try {
      for (let isFirst = true; isDirty(this.store.getState()); isFirst = false) {
        if (!(await this.writeOnce(force && isFirst))) {
          this.store.setState({ hasConflict: true });
          return false;
        }
        if (isDirty(this.store.getState())) this.drafts.schedule();
        else await this.drafts.drop();
      }
      return true;
    } catch (error) {
      console.error(NOT_SAVED, error);
      const wayOut = { label: '导入为笔记', onClick: this.importAsNote };
      notifyWithAction(`${NOT_SAVED}：${errorMessage(error)}`, wayOut, 'error');
      return false;
    }
  }

  /** False for a conflict. */
  private writeOnce(force: boolean): Promise<boolean> {
    const { file } = this.store.getState();
    const options = { expectedMtime: this.expectedMtime, expectedRevision: this.expectedRevision, force };
    return file?.format === 'whiteboard' ? this.writeWhiteboard(file, options) : this.writeText(options);
  }

  private async writeText(options: ExternalWriteOptions): Promise<boolean> {
    const text = this.store.getState().editorText;
    const answer = requireData(await appBridge.externalFiles.write(this.path, text, options), NOT_SAVED);
    if (answer.conflict) return false;
    this.record(answer, { savedText: text });
    if (answer.convertedFrom) notifySuccess(`已保存，编码从 ${answer.convertedFrom} 转为 UTF-8`);
    return true;
  }

  private async writeWhiteboard(file: ExternalWhiteboard, options: ExternalWriteOptions): Promise<boolean> {
    const scene = snapshotWhiteboardScene(this.canvas.current, file.whiteboard);
    // Before the wait: the component changes its elements in place.
    const written = sceneFingerprint(scene);
    const answer = requireData(
      await appBridge.externalFiles.writeWhiteboard(this.path, scene, options),
      NOT_SAVED,
    );
    if (answer.conflict) return false;
    this.baseline = written;
    const canvas = this.canvas.current;
    this.record(answer, { isWhiteboardDirty: !canvas || sceneFingerprint(readCanvas(canvas)) !== written });
    return true;
  }

  private record(
    { modifiedAt, revision, size, encoding }: ExternalFileWritten & { readonly encoding?: string },
    change: Partial<FileState>,
  ): void {
    this.expectedMtime = modifiedAt;
    this.expectedRevision = revision;
    this.store.setState(({ file }) => ({
      ...change,
      file: file && { ...file, modifiedAt, size, ...(encoding && { encoding }) },
    }));
  }
}
