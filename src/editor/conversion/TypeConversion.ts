/*
 * Changes a note between Markdown and whiteboard. A request converts at once when what it would
 * replace is empty; otherwise it puts a question into the store, and the answer to it closes the
 * question or starts the conversion. Both ways end in convert, which keeps one abort controller at
 * a time, so a new conversion aborts the one before it. An answer without an open question does
 * nothing, so requestTypeChange has to come first.
 */
import { createStore } from 'zustand/vanilla';
import { errorMessage } from '../../../common/errorMessage';
import type { NoteType } from '../../../common/types/notes/note';
import { getNoteByIdApi } from '../../api/notes';
import type { ToastActions } from '../../ui/notify/useSnackbar';
import { parseWhiteboardContent } from '../../utils/whiteboards/whiteboardContent';
import type { NoteEditing } from '../note/NoteEditing';
import { ConversionRequest } from './ConversionRequest';
import { type SceneReader, toMarkdown } from './toMarkdown';
import { toDesignedWhiteboard, toPlainWhiteboard } from './toWhiteboard';

/** Convert, have the assistant do it, or leave the note as it is. */
export type ConversionChoice = boolean | 'ai';

interface Question {
  readonly noteId: number;
  readonly target: NoteType;
}

interface ConversionState {
  /** It outlives its dialog, which keeps its words while it fades. */
  readonly question?: Question;
  readonly isOpen: boolean;
  readonly isDesigning: boolean;
}

/** Turns the note of an editor into a whiteboard and back. Asks first, unless there is nothing to lose. */
export class TypeConversion {
  readonly store = createStore<ConversionState>(() => ({ isOpen: false, isDesigning: false }));
  private latest?: AbortController;

  constructor(
    private readonly editing: NoteEditing,
    private readonly board: SceneReader,
    private readonly showError: ToastActions['showError'],
  ) {}

  readonly requestTypeChange = async (target: NoteType): Promise<void> => {
    const { noteId, noteType } = this.editing.store.getState();
    if (noteId === null || target === noteType) return;
    const question = { noteId, target };
    // Each direction checks what it would replace: the text on the way to a whiteboard, the canvas
    // on the way to Markdown.
    const isEmpty = target === 'whiteboard' ? this.isTextEmpty() : await this.isCanvasEmpty(noteId);
    if (isEmpty)
      await this.convert(question, true).catch(() => undefined); // It is shown already.
    else this.store.setState({ question, isOpen: true, isDesigning: false });
  };

  readonly answer = async (choice: ConversionChoice): Promise<void> => {
    const { question, isOpen, isDesigning } = this.store.getState();
    // A second answer stops here: after a plain one isOpen is already false, and during the
    // assistant's work isDesigning is true.
    if (!question || !isOpen || isDesigning) return;
    // A plain answer closes the question before the work starts, while 'ai' keeps it open until
    // the conversion has ended, well or badly.
    this.store.setState(choice === 'ai' ? { isDesigning: true } : { isOpen: false });
    try {
      if (choice) await this.convert(question, choice);
    } catch (error) {
      console.error('笔记类型转换失败:', error); // The user has been told why.
    }
    if (choice === 'ai') this.store.setState({ isOpen: false });
  };

  /** No conversion that is under way will write. */
  readonly cancel = (): void => this.latest?.abort();

  private async convert({ noteId, target }: Question, choice: true | 'ai'): Promise<void> {
    this.cancel();
    this.latest = new AbortController();
    const request = new ConversionRequest(this.editing, noteId, target, this.latest.signal);
    try {
      if (target === 'markdown') await toMarkdown(request, this.board);
      else await (choice === 'ai' ? toDesignedWhiteboard : toPlainWhiteboard)(request);
    } catch (error) {
      if (target === 'markdown') this.showError(error, '画布转 Markdown 失败，原画布已保留');
      else this.reportNoWhiteboard(error, choice === 'ai');
      // Thrown on after it is shown, so that both callers learn of the failure: one swallows it,
      // the other logs it.
      throw error;
    }
  }

  private reportNoWhiteboard(error: unknown, isDesigned: boolean): void {
    console.error(isDesigned ? 'AI Markdown 转画布失败:' : 'Markdown 转画布失败:', error);
    this.showError(error, isDesigned ? `AI 转换失败: ${errorMessage(error)}` : 'Markdown 转画布失败');
  }

  private isTextEmpty(): boolean {
    // A title or a tag alone counts as something to lose; white space does not.
    const { title, content = '', tags } = this.editing.readChanges();
    return `${title}${content}${tags}`.trim() === '';
  }

  private async isCanvasEmpty(noteId: number): Promise<boolean> {
    try {
      // The open board comes first, and the stored note is fetched only when the board gives null
      // or undefined.
      const scene = (await this.board.getSceneContent()) ?? (await getNoteByIdApi(noteId)).content;
      // Deleted elements stay in a scene, so a canvas counts as empty when it has no elements or
      // just deleted ones.
      return parseWhiteboardContent(scene).elements.every(({ isDeleted }) => isDeleted);
    } catch (error) {
      console.warn('[NoteEditor] 判断画布是否为空失败，按非空处理:', error);
      // Counting an unreadable canvas as full makes the request ask instead of converting unasked.
      return false;
    }
  }
}
