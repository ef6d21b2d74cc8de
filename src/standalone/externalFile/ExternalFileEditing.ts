import { createStore, type StoreApi } from 'zustand/vanilla';
import { errorMessage } from '../../../common/errorMessage';
import type { ExternalDraft, ExternalFile } from '../../../common/types/files/externalFile';
import { dataOf, requireData } from '../../api/requireData';
import { runLongWork } from '../../store/longWork';
import type { FlushOptions } from '../../store/saving/saveBarrier';
import { expectSaved } from '../../store/saving/saveOutcome';
import { notifyError, notifySuccess } from '../../ui/notify/notify';
import { FileWriter } from './FileWriter';
import {
  type FileMode,
  type FileState,
  hasEditsToRestore,
  isDirty,
  loadedState,
  startingState,
} from './fileState';
import { importExternalFileAsNote } from './importExternalFileAsNote';
import { RecoveryDrafts } from './RecoveryDrafts';
import { showFailure } from './showFailure';
import {
  type SceneCanvas,
  type SceneLook,
  sceneFingerprint,
  snapshotWhiteboardScene,
} from './whiteboardScene';

/** One file from outside the notes, from its reading to the closing of its window. */
export class ExternalFileEditing {
  readonly store: StoreApi<FileState>;
  /** Filled while a whiteboard is shown. */
  readonly canvas: { current: SceneCanvas | null } = { current: null };
  private readonly drafts: RecoveryDrafts;
  private readonly writer: FileWriter;
  private isDiscarding = false;
  /** When the file was last written, as far as that was looked at. */
  private seenFrom = 0;

  constructor(
    readonly path: string,
    mode: FileMode,
  ) {
    this.store = createStore(() => startingState(mode));
    this.drafts = new RecoveryDrafts(path, (token) => this.makeDraft(token));
    this.writer = new FileWriter(path, this.store, this.canvas, this.drafts, () => void this.importAsNote());
  }

  get state(): FileState {
    return this.store.getState();
  }

  /** Unsaved edits come back with it, as a draft. */
  async load(): Promise<void> {
    await this.writer.running;
    if (!this.state.loadError && !(await this.drafts.stageExternalDraft())) return;
    await this.read();
  }

  /** Shows what another program has written since. Edits stay in sight: only the user can give them up. */
  async catchUp(): Promise<void> {
    if (!this.isAtRest()) return;
    const modifiedAt = dataOf(await appBridge.externalFiles.getModifiedAt(this.path));
    const isNews = ![undefined, this.seenFrom, this.state.file?.modifiedAt].includes(modifiedAt);
    if (!isNews) return;
    await this.drafts.whenQuiet(); // The draft of edits that were just taken back must not come along.
    const file = dataOf(await appBridge.externalFiles.read(this.path));
    if (!this.isAtRest()) return;
    this.seenFrom = modifiedAt ?? 0;
    if (!file || file.revision === this.writer.expectedRevision) return;
    // The drawing component reads a scene only when it is made.
    if (file.format === 'whiteboard') await this.read();
    else this.show(file);
  }

  private isAtRest(): boolean {
    const { file, isLoading } = this.state;
    return file !== null && !isLoading && !this.writer.running && !isDirty(this.state);
  }

  async setMode(mode: FileMode): Promise<void> {
    const { file } = this.state;
    if (!file || mode === this.state.mode || (mode === 'edit' && !file.writable)) return;
    if (mode === 'preview') await this.refreshPreview(file);
    this.store.setState({ mode });
  }

  changeText(editorText: string): void {
    this.change({ editorText });
  }

  /** The component completes the elements of a file, so what it reports first is what the file holds. */
  changeScene(scene: SceneLook): void {
    const fingerprint = sceneFingerprint(scene);
    this.writer.baseline ??= fingerprint;
    this.change({ isWhiteboardDirty: fingerprint !== this.writer.baseline });
  }

  /** Answers whether the file holds everything now. */
  saveExternalFile({ force = false } = {}): Promise<boolean> {
    return this.writer.save(force);
  }

  dismissQuestions(): void {
    this.store.setState({ hasConflict: false, isClosePromptOpen: false });
  }

  overwrite(): Promise<boolean> {
    this.dismissQuestions();
    return this.saveExternalFile({ force: true });
  }

  /** Gives up the edits for what another program has written. */
  async revert(): Promise<void> {
    this.dismissQuestions();
    try {
      await this.drafts.drop();
    } catch (error) {
      return showFailure('恢复草稿清理失败', error);
    }
    await this.read();
  }

  /** The window's part in the save barrier. It never writes the file unasked, and the notes need not wait for it. */
  async flush({ reason }: FlushOptions): Promise<void> {
    if (reason && reason !== 'close') return;
    if ((await this.writer.running) === false) throw new Error('外部文件保存失败，窗口已保留');
    await this.drafts.whenQuiet();
    if (!isDirty(this.state) || this.isDiscarding) return;
    this.store.setState({ isClosePromptOpen: true });
    // Whoever quits the program can be in another window.
    void appBridge.window.show();
    throw new Error('外部文件有未保存修改，请先保存或选择不保存');
  }

  async saveAndClose(): Promise<void> {
    this.dismissQuestions();
    if (await this.saveExternalFile()) await this.discardAndClose();
  }

  async discardAndClose(): Promise<void> {
    try {
      this.isDiscarding = true;
      await this.drafts.drop();
      expectSaved(await appBridge.window.close());
    } catch (error) {
      this.isDiscarding = false;
      this.drafts.schedule();
      showFailure('关闭失败，窗口已保留', error);
    }
  }

  async importAsNote(): Promise<void> {
    const { file, editorText, isImporting } = this.state;
    if (!file || isImporting) return;
    this.store.setState({ isImporting: true });
    await runLongWork('fileImport', () => importExternalFileAsNote(file, editorText, this.canvas.current));
    this.store.setState({ isImporting: false });
  }

  private async read(): Promise<void> {
    this.store.setState({ isLoading: true, loadError: '' });
    this.canvas.current = null;
    try {
      this.show(requireData(await appBridge.externalFiles.read(this.path), '无法读取文件'));
    } catch (error) {
      this.store.setState({ loadError: errorMessage(error) || '无法读取文件' });
    } finally {
      this.store.setState({ isLoading: false });
    }
  }

  private show(file: ExternalFile): void {
    const isRestored = hasEditsToRestore(file);
    this.store.setState(loadedState(file, this.state.mode));
    this.writer.startFrom(file, isRestored ? file.draft : null);
    this.drafts.adopt(file.draft?.format === file.format ? file.draft.token : null);
    if (file.draftError) notifyError(file.draftError);
    if (isRestored) notifySuccess('已恢复上次未保存的修改，原文件未被覆盖');
    else this.dropNeedlessDraft();
  }

  private change(change: Partial<FileState>): void {
    const wasDirty = isDirty(this.state);
    this.store.setState(change);
    if (isDirty(this.state)) this.drafts.schedule();
    // Or the edits that were taken back would return at the next opening.
    else if (wasDirty) this.dropNeedlessDraft();
  }

  private dropNeedlessDraft(): void {
    this.drafts.drop().catch((error) => console.error('恢复草稿清理失败:', error));
  }

  private makeDraft(token: string): ExternalDraft | null {
    const { file, editorText } = this.state;
    if (!file || file.format === 'document' || !isDirty(this.state) || this.isDiscarding) return null;
    const base = { token, baseRevision: this.writer.expectedRevision };
    if (file.format !== 'whiteboard') return { ...base, format: file.format, text: editorText };
    return {
      ...base,
      format: file.format,
      scene: snapshotWhiteboardScene(this.canvas.current, file.whiteboard),
    };
  }

  private async refreshPreview({ format }: ExternalFile): Promise<void> {
    const { editorText } = this.state;
    if (format !== 'markdown') return this.store.setState({ previewText: editorText });
    try {
      const { content } = requireData(
        await appBridge.externalFiles.render(this.path, editorText),
        '预览失败',
      );
      this.store.setState({ previewText: content });
    } catch (error) {
      console.error('刷新预览失败:', error);
    }
  }
}
