import type { WhiteboardImages } from '../../../common/types/notes/whiteboard';
import { AutoSave } from '../../store/saving/AutoSave';
import { saveQueue } from '../../store/saving/pageSaves';
import { registerEditorFlush } from '../../store/saving/saveBarrier';
import type { UnsavedText } from '../../store/saving/UnsavedText';
import { notifyError } from '../../ui/notify/notify';
import { pause } from '../../utils/time/pause';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { normalizeWhiteboardAppState } from '../../utils/whiteboards/whiteboardContent';
import { contentChanged, type Snapshot, takeSnapshot, viewportChanged } from '../scene/sceneChanges';
import { isUnreadPicture } from '../scene/storedScene';
import type { BoardNote } from './BoardNote';
import { type Departure, saveLeftDrawing, saveLeftView } from './leftBoards';

const PACE = { quietMs: 1500, longestMs: 5000 };
/** Scrolling reports each frame. */
const VIEW_REQUEST_MS = 250;
const PICTURE = { lookMs: 50, longestMs: 15_000 };
/** Before the drawing is saved. */
const PICTURES_FIRST = -1;

interface SaveListener {
  readonly onSaved: () => void;
  readonly onFailure: (error: unknown) => void;
}

/** What may call off a commit, by throwing. */
export interface CommitGuard {
  /** Asked before the pictures are stored, and after. */
  readonly validate?: () => void;
  readonly beginCommit?: () => void;
  /** The drawing isn't the user's own, so the one before stays as a version. */
  readonly keepsVersion?: boolean;
}

/** One whiteboard from opening to leaving: tells its changes and saves them. It can write to no other note. */
export class OpenBoard {
  private readonly autoSave = new AutoSave(
    { save: () => this.save(), readChange: () => this.readChange() },
    PACE,
  );
  private readonly endings = [
    registerEditorFlush(() => this.waitForPictures(), PICTURES_FIRST),
    this.autoSave.mount(),
  ];
  private snapshot: Snapshot;
  private unsaved: 'nothing' | 'view' | 'content' = 'nothing';
  /** Rises with each change, so that a save can tell whether it has written the last one. */
  private generation = 0;
  /** The component completes what it is given, so its first report differs without anybody having drawn. */
  private isBaselineDue = true;
  private lastViewRequest = 0;
  private isReadingPicture = false;
  private lastPictureNews = 0;
  /** Runs while shapes are in the user's hand. */
  private moveTimer?: ReturnType<typeof setTimeout>;

  constructor(
    readonly note: BoardNote,
    drawing: Drawing,
    private readonly listener: SaveListener,
  ) {
    this.snapshot = takeSnapshot(drawing);
  }

  get hasUnsavedContent(): boolean {
    return this.unsaved === 'content';
  }

  /** The drawing is one that was left in an editor before it could be saved. */
  adopt(text: UnsavedText): void {
    this.unsaved = 'content';
    this.autoSave.adoptText(text);
  }

  /**
   * For each report of the component. A move is saved when the shapes are put down: where they are on the way is nothing to
   * lose, and each draft of a large board would make the drag stutter.
   */
  track(drawing: Drawing, isViewOnly: boolean, isMoving = false): void {
    if (this.isBaselineDue) {
      this.isBaselineDue = false;
      this.snapshot = takeSnapshot(drawing);
    } else if (!isViewOnly && contentChanged(this.snapshot, drawing)) {
      this.snapshot = takeSnapshot(drawing);
      this.generation += 1;
      this.unsaved = 'content';
      this.isReadingPicture = false;
      if (drawing.elements.some(isUnreadPicture)) this.expectPicture();
      if (isMoving) this.trackMove();
      else this.autoSave.debouncedSave();
    } else if (viewportChanged(this.snapshot.appState, drawing.appState)) {
      this.snapshot = { ...this.snapshot, appState: normalizeWhiteboardAppState(drawing.appState) };
      // Who looks at a board inside a text doesn't move it for those who draw on it.
      if (!isViewOnly) this.trackView();
    }
    if (!isMoving) this.endMove();
  }

  /** The component is about to read a picture, and the board isn't saved before. */
  expectPicture(): void {
    this.isReadingPicture = true;
    this.lastPictureNews = performance.now();
  }

  /** The component is about to get pictures that the note has long held. */
  takeInPictures(files: WhiteboardImages): void {
    this.snapshot = { ...this.snapshot, files: { ...this.snapshot.files, ...files } };
  }

  /** The note holds this drawing, and the component is about to show it, or already more than that. */
  restart(drawing: Drawing, isMoreShown = false): void {
    this.snapshot = takeSnapshot(drawing);
    this.isBaselineDue = !isMoreShown;
    this.generation += 1;
    this.unsaved = 'nothing';
  }

  /** A board without a change isn't written. */
  async flush(): Promise<void> {
    if (this.unsaved !== 'nothing') await this.autoSave.saveNow();
  }

  /**
   * Writes a drawing at once. `show` is called before anything else can be saved, and answers whether more is shown than was
   * written.
   */
  async commit(drawing: Drawing, guard: CommitGuard, show: () => boolean): Promise<void> {
    const { validate, beginCommit, keepsVersion } = guard;
    await this.flush();
    const write = async () => {
      validate?.();
      const beforeWrite = () => {
        validate?.();
        beginCommit?.();
      };
      await this.note.writeDrawing(drawing, { beforeWrite, keepsVersion });
      this.restart(drawing);
      this.isBaselineDue = !show();
    };
    await saveQueue.run(write);
  }

  /** What is unsaved goes on in the background. */
  leave(departure: Departure): void {
    this.endMove();
    const text = this.autoSave.releaseText();
    this.end();
    // The component still names the file of a picture that it reads after this, but nobody gets the file.
    const elements = this.snapshot.elements.filter((element) => !isUnreadPicture(element));
    const drawing = { ...this.snapshot, elements };
    if (elements.length < this.snapshot.elements.length)
      notifyError('有图片还没读完，没有保存到画布，请重新添加');
    if (this.unsaved === 'view') saveLeftView(this.note, drawing.appState, departure);
    if (this.unsaved === 'content' && text) saveLeftDrawing(this.note, drawing, text, departure);
    else void text?.markSaved();
  }

  /** Ends without a write. Unsaved content stays in its draft. */
  abandon(): void {
    this.endMove();
    this.unsaved = 'nothing';
    this.end();
  }

  private end(): void {
    for (const end of this.endings) end();
    this.isReadingPicture = false;
  }

  /** A large one takes a second. One that can't be read holds nobody up for good. */
  private async waitForPictures(): Promise<void> {
    while (this.isReadingPicture && performance.now() - this.lastPictureNews < PICTURE.longestMs)
      await pause(PICTURE.lookMs);
  }

  private trackMove(): void {
    this.moveTimer ??= setTimeout(() => this.endMove(), PACE.longestMs);
    this.autoSave.postponeSave();
  }

  private endMove(): void {
    if (this.moveTimer === undefined) return;
    clearTimeout(this.moveTimer);
    this.moveTimer = undefined;
    this.autoSave.debouncedSave();
  }

  private trackView(): void {
    this.generation += 1;
    if (this.unsaved === 'nothing') this.unsaved = 'view';
    const isComing = this.autoSave.hasPendingSave() && !this.autoSave.isSaving();
    if (isComing && Date.now() - this.lastViewRequest < VIEW_REQUEST_MS) return;
    this.lastViewRequest = Date.now();
    this.autoSave.debouncedSave();
  }

  private readChange() {
    if (this.unsaved !== 'content') return undefined;
    const { note, snapshot } = this;
    const buildUpdates = () => ({ note_type: 'whiteboard', content: note.toDraft(snapshot) }) as const;
    return { noteId: note.id, buildUpdates };
  }

  private async save(): Promise<void> {
    const wasTold = saveQueue.hasFailed(this.note.id);
    try {
      await saveQueue.add(this.note.id, () => this.write());
      this.listener.onSaved();
    } catch (error) {
      console.error('[WhiteboardEditor] 保存失败', error);
      if (!wasTold) this.listener.onFailure(error);
      throw error;
    }
  }

  /** Looks at the board only when its turn has come: a commit may have stood before it in the queue. */
  private async write(): Promise<void> {
    const { snapshot, generation, unsaved } = this;
    if (unsaved === 'content') await this.note.writeDrawing(snapshot);
    if (unsaved === 'view') await this.note.writeView(snapshot.appState);
    if (this.generation === generation) this.unsaved = 'nothing';
  }
}
