import { Errands } from '../../../common/Errands';
import { createLinkRenamer } from '../../../common/markdown/renameLinks';
import type { PageNote } from '../../../common/types/notes/note';
import { isSameTitle } from '../../markdown/links/findWikiTarget';
import type { NoteWindow } from '../../store/saving/NoteWindow';
import { flushEditorSaves, registerEditorFlush } from '../../store/saving/saveBarrier';
import { debugLogger } from '../../utils/debugLogger';
import { readStored, writeStored } from '../../utils/pageStorage';

type NoteId = PageNote['id'];

const DELAY_MS = 1500;
/** What is typed has to be saved first. */
const AFTER_SAVES = 2;

/** They belong to the window: a rename may wait for longer than an editor is open. */
const oldTitlesOfWindows = new WeakMap<NoteWindow, Map<NoteId, string>>();
/** The main window's outlive it: what has taken the new title may be deleted on another day. */
const STORED_NAME = 'zezar-link-renames';

function readOldTitles(): Map<NoteId, string> {
  const stored = readStored(STORED_NAME);
  return new Map(Array.isArray(stored) ? stored : []);
}

/** Lets the links in other notes follow a title, once the user has finished typing it. */
export class LinkRenames {
  /** The titles that links still carry. */
  private readonly oldTitles: Map<NoteId, string>;
  /** A title has changed since the last look at them. */
  private isDue = false;
  private readonly rounds = new Errands();
  private timer?: ReturnType<typeof setTimeout>;

  constructor(private readonly notes: NoteWindow) {
    this.oldTitles = oldTitlesOfWindows.get(notes) ?? (notes.onNotesGone ? readOldTitles() : new Map());
    oldTitlesOfWindows.set(notes, this.oldTitles);
  }

  /** Takes part in saving the whole page until the answered function is called, which follows up what is left. */
  mount(): () => void {
    const unregister = registerEditorFlush(
      // The page isn't saved while an earlier round is under way.
      () => this.rounds.run(() => this.renameLinks()),
      AFTER_SAVES,
      () => this.isDue,
    );
    const endNotices = this.notes.onNotesGone?.(() => this.lookAgain());
    // What had a title may have gone while no editor was open.
    this.lookAgain();
    return () => {
      endNotices?.();
      clearTimeout(this.timer);
      void this.saveAndRename().finally(unregister);
    };
  }

  /** For each change of a title, with the title that the editor showed before it. */
  follow(noteId: NoteId, shownTitle: string): void {
    if (!this.notes.renameWikiLinks) return;
    const stored = (this.notes.findNote(noteId)?.title ?? shownTitle).trim();
    if (!this.oldTitles.has(noteId) && stored !== '') this.oldTitles.set(noteId, stored);
    this.lookAgain();
  }

  /** Also when a note is gone whose title another one has taken over. */
  private lookAgain(): void {
    this.isDue = this.oldTitles.size > 0;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.saveAndRename(), DELAY_MS);
  }

  private async saveAndRename(): Promise<void> {
    // The links follow what is stored, so everything is saved first, and then `renameLinks` is called.
    if (this.isDue) await flushEditorSaves().catch(() => undefined); // Whoever can't save tells of it.
  }

  private async renameLinks(): Promise<void> {
    if (!this.isDue) return;
    this.isDue = false;
    try {
      const notes = (await this.notes.readAllNotes?.()) ?? [];
      for (const [noteId, oldTitle] of [...this.oldTitles]) await this.renameLinksTo(noteId, oldTitle, notes);
      if (this.notes.onNotesGone) this.keepWaiting(notes);
    } catch (error) {
      console.warn('[NoteEditor] 双链同步失败:', error);
    }
  }

  /** Only those with links: each start reads all notes for them. */
  private keepWaiting(notes: readonly PageNote[]): void {
    const isLinked = ([, oldTitle]: readonly [NoteId, string]) => {
      const rename = createLinkRenamer({ oldTitle, newTitle: '' });
      return notes.some(({ content }) => content && rename(content) !== content);
    };
    writeStored(STORED_NAME, [...this.oldTitles].filter(isLinked));
  }

  private async renameLinksTo(noteId: NoteId, oldTitle: string, notes: readonly PageNote[]): Promise<void> {
    // The user has typed on meanwhile, and another round follows. Or another round was faster.
    if (this.isDue || this.oldTitles.get(noteId) !== oldTitle) return;
    const isTaken = (title: string) =>
      notes.some((note) => note.id !== noteId && isSameTitle(note.title, title));
    const title = notes.find(({ id }) => id === noteId)?.title.trim();
    // On the way to its new title a note may pass that of another, whose links it would take along from there.
    if (!title || (title !== oldTitle && isTaken(title))) return;

    this.oldTitles.delete(noteId);
    if (title === oldTitle || isTaken(oldTitle)) return;
    const answer = await this.notes.renameWikiLinks?.(oldTitle, title);
    if (!answer?.success) console.warn('[NoteEditor] 双链同步失败:', answer?.error);
    else if (answer.affected > 0) {
      debugLogger.log(`[NoteEditor] 同步更新双链：${oldTitle} → ${title}，影响 ${answer.affected} 篇`);
    }
  }
}
