import { createStore } from 'zustand';
import type { TodoRecord } from '../../../../common/types/todos/todo';
import { saveNoteText, type TextEdit } from '../actions/noteChanges';
import { splitMediaLines } from '../model/noteMedia';
import type { NoteItem, TimelineItem } from '../model/timelineItem';

const MAX_INLINE_EDIT_CHARS = 5000;

export interface ItemAtBubble {
  readonly item: TimelineItem;
  readonly anchor: Element;
}

export interface Draft extends TextEdit {
  readonly saving: boolean;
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

interface RefusedDraft {
  readonly detail: ItemAtBubble & { readonly item: NoteItem };
  readonly draft: Draft;
}

/**
 * Those that could not be saved, by item. Each comes back into the popover as soon as nothing else is typed there, also when
 * the view was left meanwhile.
 */
const refusedDrafts = new Map<string, RefusedDraft>();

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
      const refused = refusedDrafts.get(item.id);
      this.set({
        detail: { item, anchor },
        isDetailOpen: true,
        draft: refused?.draft ?? { shown: text, text, saving: false },
      });
    }
  }

  readonly setDraftText = (text: string): void =>
    this.set(({ draft }) => ({ draft: draft && { ...draft, text } }));

  /** Nothing else gives up what was typed: whatever takes its place saves it first. */
  readonly dropDraft = (): void => {
    refusedDrafts.delete(this.store.getState().detail?.item.id ?? '');
    this.set({ draft: null });
    this.showRefused();
  };

  readonly saveDraft = async (): Promise<void> => {
    const { detail, draft } = this.store.getState();
    if (!detail || detail.item.type === 'todo' || !draft || draft.saving) return;
    const { item, anchor } = detail;
    const underWay = { ...draft, saving: true };
    this.set({ draft: underWay });
    await trySaving({ detail: { item, anchor }, draft });
    // By now the popover may be closed, or hold another note.
    if (this.store.getState().draft === underWay) this.set({ draft: null });
    this.showRefused();
  };

  /** For a feed that goes with its view or the window. */
  readonly saveAll = async (): Promise<void> => {
    const { detail: open, draft } = this.store.getState();
    const isTyped = (one: RefusedDraft) => one.detail.item.id === open?.item.id && one.draft !== draft;
    const late = [...refusedDrafts.values()].filter((one) => !draft || !isTyped(one));
    // One that has come back and was left as it was is still late.
    if (late.some((one) => one.draft === draft)) this.set({ draft: null });
    else await this.saveDraft();
    for (const one of late) await trySaving(one, { isLate: true });
  };

  readonly showRefused = (): void => {
    const [next] = refusedDrafts.values();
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

  /** The popover shows its item as it is now, and closes when that is gone. */
  follow(items: readonly TimelineItem[]): void {
    const { detail } = this.store.getState();
    if (!detail) return;
    const item = items.find(({ id }) => id === detail.item.id);
    if (item) this.set({ detail: { ...detail, item } });
    else this.closeDetail();
  }
}

async function trySaving(
  refusable: RefusedDraft,
  options?: Parameters<typeof saveNoteText>[2],
): Promise<void> {
  const { detail, draft } = refusable;
  const isStored = await saveNoteText(detail.item, draft, options);
  refusedDrafts.delete(detail.item.id); // The next one that is shown is another.
  if (!isStored) refusedDrafts.set(detail.item.id, refusable);
}
