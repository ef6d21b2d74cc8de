import { createStore } from 'zustand/vanilla';
import { errorMessage } from '../../../common/errorMessage';
import type { WhiteboardFileMap, WhiteboardStyle } from '../../../common/types/notes/whiteboard';
import type { NoteSource } from '../../store/saving/TextBase';
import { pause } from '../../utils/time/pause';
import { type Drawing, loadDrawingComponent } from '../../utils/whiteboards/drawingComponent';
import { isWhiteboardNote, normalizeWhiteboardAppState } from '../../utils/whiteboards/whiteboardContent';
import { changeDrawing, type DrawingApi, readDrawing, replaceDrawing } from '../scene/componentScene';
import { type BoardSteps, readSteps } from '../scene/componentSteps';
import { findInHand } from '../scene/findInHand';
import { loadPictures } from '../scene/loadDrawing';
import { takeSnapshot } from '../scene/sceneChanges';
import { addPictures } from '../scene/wholePictures';
import { exportScenePng } from './exportScenePng';
import { findSteps, forgetSteps, keepSteps } from './keptSteps';
import type { Departure } from './leftBoards';
import { DamagedScene, type LoadedBoard, loadBoard, loadDrawingOrFail, readSettledNote } from './loadBoard';
import { type CommitGuard, OpenBoard } from './OpenBoard';

/** In which the window draws the last one, and hears the user. */
const BETWEEN_PICTURES_MS = 20;

/** One life of the drawing component, and what it starts with. */
export interface Canvas {
  readonly key: number;
  readonly drawing: Drawing;
  /** From when the board was last shown. */
  readonly steps?: BoardSteps;
}

interface WhiteboardState {
  readonly canvas?: Canvas;
  /** From when the component shows the canvas. */
  readonly api?: DrawingApi;
  /** Why there is no canvas. */
  readonly loadError?: string;
  readonly saveError?: string;
}

/** Holds the whiteboard that an editor shows: loads it, switches to the next one, and takes in what others write. */
export class WhiteboardEditing {
  readonly store = createStore<WhiteboardState>(() => ({}));
  isViewOnly = false;
  /** While the note becomes Markdown, its scene must not be written over that. */
  isTypeConverting = false;
  private noteId = 0;
  private board?: OpenBoard;
  /** Only the latest reading of the note counts. */
  private readings = 0;
  private pictures = Promise.resolve();
  private canvases = 0;
  /** Set while a change from elsewhere waits: for the component, or until the user puts down what is in hand. */
  private waitingChange?: { readonly inHand: readonly string[] };

  constructor(
    private readonly notes: NoteSource,
    readonly getStyle: () => WhiteboardStyle,
  ) {}

  /** The same for as long as one whiteboard is open. Nothing while none is. */
  get openBoard(): OpenBoard | undefined {
    return this.board;
  }

  async show(noteId: number): Promise<void> {
    this.leave('switch');
    this.noteId = noteId;
    this.store.setState({}, true);
    await this.load();
  }

  close(): void {
    this.leave('close');
    this.store.setState({}, true);
  }

  /** For each report of a component. One that is on its way out may still report. */
  track(canvas: Canvas, api: DrawingApi, drawing: Drawing, isMoving = false): void {
    const state = this.store.getState();
    if (canvas !== state.canvas) return;
    this.board?.track(drawing, this.isViewOnly, isMoving);
    if (state.api !== api) {
      this.store.setState({ api });
      this.showPictures(api);
    }
    if (this.waitingChange && !findInHand(api)) void this.takeOutsideChange();
  }

  /** The note may have changed. Its content, where the caller has it, spares asking the core. */
  async takeOutsideChange(content?: string): Promise<void> {
    const { api, loadError } = this.store.getState();
    if (content !== undefined && this.board?.note.isKnown(content)) return;
    const inHand = this.waitingChange?.inHand ?? [];
    this.waitingChange = api || loadError ? undefined : { inHand };
    if (loadError) await this.load();
    else if (api && this.board) await this.reload(this.board, api, inHand);
  }

  /** Writes a changed drawing at once, and shows it. A failure leaves the note and the canvas as they were. */
  async commitScene({ elements, appState, files }: Drawing, guard: CommitGuard = {}): Promise<void> {
    const { board } = this;
    if (!board) throw new Error('当前笔记不是画布');
    const drawing = { elements, appState: normalizeWhiteboardAppState(appState), files };
    const { api } = this.store.getState();
    const inWork = api && {
      api,
      before: takeSnapshot(readDrawing(api)),
      component: await loadDrawingComponent(),
    };
    await board.commit(drawing, guard, () => {
      if (this.board !== board) return false;
      // A new component would know no step to undo.
      if (inWork && inWork.api === this.store.getState().api) return changeDrawing(inWork, drawing);
      this.showCanvas(drawing);
      return false;
    });
  }

  readonly flush = async (): Promise<void> => this.board?.flush();

  /** For who needs the whole drawing: the shapes come before the pictures. */
  readonly whenWhole = (): Promise<void> => this.pictures;

  /** For pasted shapes whose pictures had not been read on their board. They can't change where this board's own ones are. */
  takeInPictures(pictures: WhiteboardFileMap): void {
    if (Object.keys(pictures).length === 0) return;
    const note = this.board?.note;
    note?.takeInPictures({ ...pictures, ...note.pictures });
    this.lookForPictures();
  }

  /** Some can arrive later than their board. */
  readonly lookForPictures = (): void => {
    const { api } = this.store.getState();
    if (api) this.showPictures(api);
  };

  /** The scene as the note would store it. Null while the drawing isn't ready. */
  readonly getSceneContent = async (): Promise<string | null> => {
    const { api } = this.store.getState();
    return api && this.board ? this.board.note.toContent(readDrawing(api)) : null;
  };

  readonly exportScenePng = async (): Promise<void> => {
    await this.whenWhole();
    const { api } = this.store.getState();
    if (api) await exportScenePng(this.noteId, readDrawing(api));
  };

  private async load(): Promise<void> {
    const reading = ++this.readings;
    try {
      const loaded = await loadBoard(this.noteId, this.notes);
      const board = this.open(loaded);
      if (reading !== this.readings) return board?.leave('close'); // It may hold an unsaved drawing.
      this.board = board;
      this.showFormerCanvas(loaded.drawing);
    } catch (error) {
      if (reading === this.readings) this.store.setState({ loadError: errorMessage(error) }, true);
    }
  }

  private open({ note, drawing, unsaved }: LoadedBoard): OpenBoard | undefined {
    if (!note) return undefined;
    const tell = (saveError?: string) => this.board === board && this.store.setState({ saveError });
    const board: OpenBoard = new OpenBoard(note, drawing, {
      onSaved: () => {
        tell(undefined);
        // It can hold more than was sent: what others have drawn meanwhile.
        const saved = this.notes.findNote(note.id)?.content;
        if (saved !== undefined && this.board === board) void this.takeOutsideChange(saved);
      },
      onFailure: (error) => tell(`保存失败: ${errorMessage(error)}`),
    });
    if (unsaved) board.adopt(unsaved);
    return board;
  }

  /** What the user has drawn wins: the next save writes it over the other change. */
  private async reload(board: OpenBoard, api: DrawingApi, wereInHand: readonly string[]): Promise<void> {
    const reading = ++this.readings;
    const known = board.note.content;
    const isWanted = () =>
      reading === this.readings &&
      api === this.store.getState().api &&
      known === board.note.content &&
      !board.hasUnsavedContent;
    try {
      const note = await readSettledNote(board.note.id);
      const content = note.content ?? '';
      if (!isWanted() || !isWhiteboardNote(note) || content === known) return;
      const drawing = await loadDrawingOrFail(content, { atHand: api.getFiles() });
      const component = await loadDrawingComponent();
      if (!isWanted()) return;
      const inHand = findInHand(api);
      if (inHand) {
        this.waitingChange = { inHand: [...wereInHand, ...inHand] };
        return;
      }
      const { scrollX, scrollY, zoom } = api.getAppState();
      const view = this.isViewOnly ? { scrollX, scrollY, zoom } : {};
      const shown = { ...drawing, appState: { ...drawing.appState, ...view } };
      const isMoreShown = replaceDrawing(component, api, shown, wereInHand);
      board.note.takeIn(content);
      board.restart(drawing, isMoreShown);
      this.showPictures(api);
    } catch (error) {
      if (error instanceof DamagedScene) this.stop(error);
      else console.warn('[WhiteboardEditor] 读取外部修改失败:', error);
    }
  }

  /** Those that are still missing. */
  private showPictures(api: DrawingApi): void {
    const { board } = this;
    if (!board) return;
    const isShown = () => board === this.board && api === this.store.getState().api;
    const show = async () => {
      for await (const pictures of loadPictures(board.note.pictures, () => api.getFiles())) {
        if (!isShown()) return;
        board.takeInPictures(Object.fromEntries(pictures.map(({ picture }) => [picture.id, picture])));
        addPictures(api, pictures);
        await pause(BETWEEN_PICTURES_MS);
      }
    };
    this.pictures = this.pictures.then(show);
  }

  private stop({ message }: DamagedScene): void {
    this.board?.abandon();
    this.board = undefined;
    this.store.setState({ loadError: message }, true);
  }

  private showFormerCanvas(drawing: Drawing): void {
    const steps = findSteps(this.noteId);
    if (steps) this.board?.note.takeInPictures(steps.unread);
    const appState = { ...steps?.view, ...drawing.appState };
    this.showCanvas({ ...drawing, appState }, steps);
  }

  private showCanvas(drawing: Drawing, steps?: BoardSteps): void {
    this.canvases += 1;
    this.store.setState({ canvas: { key: this.canvases, drawing, steps } }, true);
  }

  private leave(departure: Departure): void {
    this.readings += 1;
    this.waitingChange = undefined;
    const { api } = this.store.getState();
    if (api) keepSteps(this.noteId, readSteps(api, this.board?.note.pictures ?? {}));
    if (this.isTypeConverting) {
      forgetSteps(this.noteId);
      this.board?.abandon();
    } else this.board?.leave(departure);
    this.board = undefined;
    this.isTypeConverting = false;
  }
}
