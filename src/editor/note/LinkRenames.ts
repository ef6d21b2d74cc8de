import type { PageNote } from '../../../common/types/note';
import { flushEditorSaves, registerEditorFlush } from '../../store/saving/saveBarrier';
import { debugLogger } from '../../utils/debugLogger';
import type { NoteWindow } from './NoteWindow';

type NoteId = PageNote['id'];

const DELAY_MS = 1500;
/** What is typed has to be saved first. */
const AFTER_SAVES = 2;

/** Lets the links in other notes follow a title, once the user has finished typing it. */
export class LinkRenames {
  /** The titles that links still carry. */
  private readonly oldTitles = new Map<NoteId, string>();
  private timer?: ReturnType<typeof setTimeout>;

  constructor(private readonly notes: NoteWindow) {}

  /** Takes part in saving the whole page until the answered function is called, which follows up what is left. */
  mount(): () => void {
    const unregister = registerEditorFlush(
      () => this.renameLinks(),
      AFTER_SAVES,
      () => this.oldTitles.size > 0,
    );
    return () => {
      clearTimeout(this.timer);
      void this.saveAndRename().finally(unregister);
    };
  }

  /** For each change of a title. */
  follow(noteId: NoteId, title: string): void {
    if (!this.notes.renameWikiLinks) return;
    const stored = this.notes.findNote(noteId)?.title ?? '';
    if (!this.oldTitles.has(noteId) && stored.trim() !== '' && stored !== title) {
      this.oldTitles.set(noteId, stored);
    }
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.saveAndRename(), DELAY_MS);
  }

  private async saveAndRename(): Promise<void> {
    // The links follow what is stored, so everything is saved first, and then `renameLinks` is called.
    if (this.oldTitles.size > 0) await flushEditorSaves().catch(() => undefined); // Whoever can't save tells of it.
  }

  private async renameLinks(): Promise<void> {
    const renames = [...this.oldTitles];
    this.oldTitles.clear();
    for (const [noteId, oldTitle] of renames) await this.renameLinksTo(noteId, oldTitle);
  }

  private async renameLinksTo(noteId: NoteId, oldTitle: string): Promise<void> {
    const title = this.notes.findNote(noteId)?.title.trim();
    if (!title || title === oldTitle.trim()) return;
    const answer = await this.notes.renameWikiLinks?.(oldTitle.trim(), title);
    if (!answer?.success) console.warn('[NoteEditor] 双链同步失败:', answer?.error);
    else if (answer.affected > 0) {
      debugLogger.log(`[NoteEditor] 同步更新双链：${oldTitle} → ${title}，影响 ${answer.affected} 篇`);
    }
  }
}
