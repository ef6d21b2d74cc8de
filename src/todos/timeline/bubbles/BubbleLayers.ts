import { createStore } from 'zustand';
import type { TodoRecord } from '../../../../common/types/todos/todo';
import { registerEditorFlush } from '../../../store/saving/saveBarrier';
import { UnsavedText } from '../../../store/saving/UnsavedText';
import { saveNoteText, type TextEdit, withText } from '../actions/noteChanges';
import { splitMediaLines } from '../model/noteMedia';
import type { NoteItem, TimelineItem } from '../model/timelineItem';

const MAX_INLINE_EDIT_CHARS = 5000;

export interface ItemAtBubble {
  readonly item: TimelineItem;
  readonly anchor: Element;
}

export interface Draft extends TextEdit {
  readonly saving: boolean;
  /** It could not be saved when it was written, and nobody has touched it since. */
  readonly isLate?: boolean;
  /** What the core keeps of it in case the program dies. */
  readonly kept?: UnsavedText;
}

interface LayersState {
  /** Stays while its popover fades out. */
  readonly detail: ItemAtBubble | null;
  readonly isDetailOpen: boolean;
  readonly draft: Draft | null;
  /** Stays while the menu fades out. */
  readonly menu: ItemAtBubble | null;
  readonly menuPlace: { readonly x: number; readonly y: number } | null;
  readonly tagEditor: { readonly itemId: string; readonly place: DOMRect } | null;
  readonly editedTodo: TodoRecord | null;
  readonly lightboxUrl: string | null;
}

interface UnsavedDraft {
  readonly detail: ItemAtBubble & { readonly item: NoteItem };
  readonly draft: Draft;
}

/**
 * Those that are being saved or could not be, by item. One that was refused comes back into the popover as soon as nothing
 * else is typed there, also when the view was left meanwhile.
 */
const unsavedDrafts = new Map<string, UnsavedDraft>();

function listRefused(): readonly UnsavedDraft[] {
  return [...unsavedDrafts.values()].filter(({ draft }) => !draft.saving);
}

// After the feed, if it is shown. These words are nowhere but in this page.
registerEditorFlush(async ({ reason }) => {
  if (reason !== 'close') return;
  for (const one of listRefused()) await trySaving(one);
  if (listRefused().length > 0) throw new Error('时间轴里改过的文字还没有保存上');
}, 1);

export function canEditNoteText(item: TimelineItem): item is NoteItem & { readonly type: 'note' } {
  return item.type === 'note' && item.raw.content.length <= MAX_INLINE_EDIT_CHARS;
}

/** What opens over the bubbles: one of each kind, for one item at a time. */
export class BubbleLayers {
  readonly store = createStore<LayersState>(() => ({
    detail: null,
    isDetailOpen: false,
    draft: null,
    menu: null,
    menuPlace: null,
    tagEditor: null,
    editedTodo: null,
    lightboxUrl: null,
  }));
  readonly set = this.store.setState;
  private items?: readonly TimelineItem[];

  openDetail(detail: ItemAtBubble): void {
    void this.saveDraft();
    this.set({ detail, isDetailOpen: true, draft: null });
  }

  readonly closeDetail = (): void => {
    void this.saveDraft();
    this.set({ isDetailOpen: false, draft: null });
  };

  /** A todo in its dialog, the text of a note in the popover. */
  edit({ item, anchor }: ItemAtBubble): void {
    if (item.type === 'todo') this.set({ isDetailOpen: false, editedTodo: item.raw });
    else {
      void this.saveDraft();
      const { text } = splitMediaLines(item.raw.content);
      const { draft = { shown: text, text, saving: false } } = unsavedDrafts.get(item.id) ?? {};
      this.set({ detail: { item, anchor }, isDetailOpen: true, draft });
    }
  }

  readonly setDraftText = (text: string): void => {
    const { detail, draft } = this.store.getState();
    if (!detail || detail.item.type === 'todo' || !draft) return;
    const { item } = detail;
    const change = { noteId: item.rawId, buildUpdates: () => ({ content: withText(item, text) }) };
    draft.kept?.replace(change);
    const { kept = new UnsavedText(change) } = draft;
    this.set({ draft: { ...draft, text, isLate: false, kept } });
  };

  /** Nothing else gives up what was typed: whatever takes its place saves it first. */
  readonly dropDraft = (): void => {
    const { detail, draft } = this.store.getState();
    if (detail && !draft?.saving) {
      unsavedDrafts.delete(detail.item.id);
      void draft?.kept?.markSaved();
    }
    this.set({ draft: null });
    this.showPresent();
    this.showRefused();
  };

  readonly saveDraft = async (): Promise<void> => {
    const { detail, draft } = this.store.getState();
    if (!detail || detail.item.type === 'todo' || !draft || draft.saving) return;
    const { item, anchor } = detail;
    this.set({ draft: { ...draft, saving: true } });
    await trySaving({ detail: { item, anchor }, draft });
    // By now the popover may be closed, or hold another note.
    const now = this.store.getState();
    if (now.draft?.saving && now.detail?.item.id === item.id) this.set({ draft: null });
    this.showPresent();
    this.showRefused();
  };

  /** For a feed that goes with its view or the window. */
  readonly saveAll = async (): Promise<void> => {
    const { detail, draft } = this.store.getState();
    // What was typed since takes the place of what was refused.
    const isTypedOn = (id: string) => id === detail?.item.id && draft !== null && !draft.isLate;
    const late = listRefused().filter((one) => !isTypedOn(one.detail.item.id));
    if (draft?.isLate) this.set({ draft: null });
    else await this.saveDraft();
    for (const one of late) await trySaving(one);
  };

  readonly showRefused = (): void => {
    const [next] = listRefused();
    if (next && !this.store.getState().draft) this.set({ ...next, isDetailOpen: true });
  };

  openMenu(menu: ItemAtBubble, { clientX, clientY }: Pick<MouseEvent, 'clientX' | 'clientY'>): void {
    this.closeDetail();
    this.set({ menu, menuPlace: { x: clientX + 2, y: clientY - 6 } });
  }

  /** The editor stays where the bubble is now: the first new tag moves its note to the end of the feed. */
  editTags({ item, anchor }: ItemAtBubble): void {
    this.set({ tagEditor: { itemId: item.id, place: anchor.getBoundingClientRect() } });
  }

  follow(items: readonly TimelineItem[]): void {
    this.items = items;
    this.showPresent();
  }

  /** The popover shows its item as it is now. When that is gone, it closes, but not while something is typed there. */
  private showPresent(): void {
    const { detail, draft } = this.store.getState();
    if (!detail || !this.items) return;
    const item = this.items.find(({ id }) => id === detail.item.id);
    if (item) this.set({ detail: { ...detail, item } });
    else if (!draft) this.set({ isDetailOpen: false });
  }
}

async function trySaving({ detail, draft }: UnsavedDraft): Promise<void> {
  const { id } = detail.item;
  unsavedDrafts.set(id, { detail, draft: { ...draft, saving: true } });
  const isDone = await saveNoteText(detail.item, draft);
  unsavedDrafts.delete(id); // The next one that is shown is another.
  if (isDone) void draft.kept?.markSaved();
  else unsavedDrafts.set(id, { detail, draft: { ...draft, saving: false, isLate: true } });
}
