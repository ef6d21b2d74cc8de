import type { PageNote } from '../../../common/types/notes/note';
import { TextHistory, type Way } from '../../markdown/history/TextHistory';
import { findTextHistory, keepTextHistory } from '../../markdown/history/textHistories';
import type { FormerTexts } from '../../richtext/editor/editorFace';

/** The way back through the texts of the shown note, also through those from before it was last opened. */
export class TextSteps implements FormerTexts {
  private noteId?: PageNote['id'];
  private history = new TextHistory('');

  /** For a text that is no edit of the one before. */
  begin(noteId: PageNote['id'], text: string): void {
    this.noteId = noteId;
    this.history = findTextHistory(noteId, text);
  }

  add(text: string): void {
    this.follow(() => this.history.add(text, Date.now()));
  }

  readonly look = (way: Way, present: string): string | undefined =>
    this.history.text === present ? this.history.look(way) : undefined;

  readonly goTo = (text: string): void => this.follow(() => this.history.goTo(text, Date.now()));

  /** Answers the text to which it has led. */
  go(way: Way): string | undefined {
    return this.follow(() => this.history.go(way, Date.now()));
  }

  private follow<Answer>(step: () => Answer): Answer {
    const { noteId, history } = this;
    const { text } = history;
    const answer = step();
    if (noteId !== undefined && history.text !== text) keepTextHistory(noteId, history);
    return answer;
  }
}
