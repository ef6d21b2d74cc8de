import { ASSISTANT, type NoteRecord } from '../../../common/types/notes/note';
import type {
  WhiteboardAppState,
  WhiteboardFileMap,
  WhiteboardImage,
} from '../../../common/types/notes/whiteboard';
import { getNoteByIdApi } from '../../api/notes';
import { registerEditorFlush } from '../../store/saving/saveBarrier';
import { expectSaved, isRefused, SaveRefused } from '../../store/saving/saveOutcome';
import { type NoteSource, TextBase } from '../../store/saving/TextBase';
import { loadCanvasImages, pickUsedFiles, saveCanvasImages } from '../../utils/whiteboards/canvasImages';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { isWhiteboardNote } from '../../utils/whiteboards/whiteboardContent';
import { whiteboardPreviewId } from '../../utils/whiteboards/whiteboardPreviewId';
import { finishPreviews, renewPreview } from '../../utils/whiteboards/whiteboardPreviews';
import { rememberStored } from '../scene/photos/storedPictures';
import { findUnstoredFiles, isSameDrawing, readFileMap, replaceView, writeScene } from '../scene/storedScene';

interface DrawingWrite {
  /** May still call it off, by throwing. */
  readonly beforeWrite?: () => void;
  readonly keepsVersion?: boolean;
}

const SAVE_FAILED = '保存画布失败';
const AFTER_SAVES = 2;

registerEditorFlush(({ reason }) => reason === 'close' && finishPreviews(), AFTER_SAVES);

/**
 * The note behind an open whiteboard. Each write first asks the core what it holds: a list may show only what a search has
 * found, or be a moment behind.
 */
export class BoardNote {
  readonly id: NoteRecord['id'];
  /** What the editor last read from the note or wrote into it. */
  private known: string;
  private beingWritten?: string;
  private fileMap: WhiteboardFileMap;

  constructor(
    note: NoteRecord,
    readonly notes: NoteSource,
  ) {
    this.id = note.id;
    this.known = note.content ?? '';
    this.fileMap = readFileMap(this.known);
    rememberStored(this.fileMap);
  }

  get content(): string {
    return this.known;
  }

  /** Also of erased ones that no editor has read yet, which may come back. */
  get pictures(): WhiteboardFileMap {
    return this.fileMap;
  }

  /** Otherwise somebody else has written it. */
  isKnown(content: string): boolean {
    return content === this.known || content === this.beingWritten;
  }

  /** For what somebody else has written, once the editor shows it. */
  takeIn(content: string): void {
    this.known = content;
    this.takeInPictures(readFileMap(content));
  }

  /** Also for erased ones, which may come back. */
  takeInPictures(pictures: WhiteboardFileMap): void {
    this.fileMap = { ...this.fileMap, ...pictures };
    rememberStored(pictures);
  }

  /** Stands on its own: pictures without a file are inside. */
  toDraft(drawing: Drawing): string {
    return writeScene(drawing, { ...this.fileMap, ...findUnstoredFiles(drawing, this.fileMap) });
  }

  /** Stores the new pictures on its way. */
  async toContent(drawing: Drawing): Promise<string> {
    return writeScene(drawing, await this.storePictures(drawing, this.fileMap));
  }

  /** For one that has just come onto the board. The next save tries again what fails here. */
  async storePicture(picture: WhiteboardImage): Promise<void> {
    const stored = await saveCanvasImages({ [picture.id]: picture }).catch(() => undefined);
    this.fileMap = { ...this.fileMap, ...stored };
  }

  async writeDrawing(drawing: Drawing, { beforeWrite, keepsVersion }: DrawingWrite = {}): Promise<void> {
    const note = await getNoteByIdApi(this.id);
    if (!isWhiteboardNote(note)) throw new SaveRefused('当前笔记不是画布');
    const stored = note.content ?? '';
    const unread = findUnread(this.fileMap, drawing);
    const known = stored === this.known ? this.fileMap : { ...unread, ...readFileMap(stored) };
    const fileMap = await this.storePictures(drawing, known);
    beforeWrite?.();
    // How another window last looked at it is nothing to keep.
    const base = isSameDrawing(stored, this.known) ? stored : this.known;
    await this.write(writeScene(drawing, fileMap), base, keepsVersion);
    this.fileMap = { ...unread, ...pickUsedFiles(drawing.elements, fileMap) };
    const missing = findUnread(pickUsedFiles(drawing.elements, fileMap), drawing);
    void loadCanvasImages(missing).then((late) =>
      renewPreview(whiteboardPreviewId(note), { ...drawing, files: { ...late, ...drawing.files } }),
    );
  }

  /** Writes nothing over a note that has gone or changed meanwhile: where one last looked is not worth a conflict. */
  async writeView(appState: WhiteboardAppState): Promise<void> {
    try {
      const { known } = this;
      // Before the last look at the note: this takes a while on a large board.
      const content = replaceView(known, appState);
      const note = await getNoteByIdApi(this.id);
      if (isWhiteboardNote(note) && (note.content ?? '') === known) await this.write(content, known);
    } catch (error) {
      if (!isRefused(error)) throw error;
    }
  }

  private async storePictures(drawing: Drawing, stored: WhiteboardFileMap): Promise<WhiteboardFileMap> {
    return { ...stored, ...(await saveCanvasImages(findUnstoredFiles(drawing, stored))) };
  }

  private async write(content: string, base: string, keepsVersion?: boolean): Promise<void> {
    this.beingWritten = content;
    try {
      const changes = { content, note_type: 'whiteboard' } as const;
      if (keepsVersion) {
        const own = { ...changes, from: { content: base }, program: ASSISTANT };
        expectSaved(await this.notes.updateNote(this.id, own), SAVE_FAILED);
      } else await new TextBase(base).save(this.notes, this.id, changes, SAVE_FAILED);
      this.known = content;
    } finally {
      this.beingWritten = undefined;
    }
  }
}

/** The pictures that the drawing doesn't hold yet. Only their names tell where they are. */
function findUnread(fileMap: WhiteboardFileMap, { files }: Drawing): WhiteboardFileMap {
  return Object.fromEntries(Object.entries(fileMap).filter(([id]) => !files[id]));
}
