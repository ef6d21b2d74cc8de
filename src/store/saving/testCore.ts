import { vi } from 'vitest';
import type { EditorDraft, NoteChanges, PageNote } from '../../../common/types/notes/note';

/** For tests: the notes and drafts of the core, and the list in which the page holds the notes. */
export class TestCore {
  readonly stored = new Map<number, string>();
  readonly drafts = new Map<string, EditorDraft>();
  /** How long the next answer takes. */
  delay = () => 0;
  /** Why the next update fails, if it does. */
  fail = (): string | undefined => undefined;
  private readonly list = new Map<number, PageNote>();
  private lastArrival: Promise<unknown> = Promise.resolve();

  constructor(texts: Readonly<Record<number, string>> = { 1: 'one', 2: 'two' }) {
    for (const [id, content] of Object.entries(texts)) {
      this.stored.set(Number(id), content);
      this.show(Number(id), content);
    }
    vi.stubGlobal('appBridge', { notes: { stageDraft: this.stageDraft, clearDraft: this.clearDraft } });
  }

  /** Replaces only a lower revision, and leaves a higher one. */
  readonly stageDraft = vi.fn(async (draft: EditorDraft) =>
    this.answer(() => {
      const present = this.drafts.get(draft.key);
      if (!present || present.revision < draft.revision) this.drafts.set(draft.key, draft);
    }),
  );
  readonly clearDraft = vi.fn(async ({ key, revision }: Pick<EditorDraft, 'key' | 'revision'>) =>
    this.answer(() => {
      const present = this.drafts.get(key);
      if (present && present.revision <= revision) this.drafts.delete(key);
    }),
  );
  readonly updateNote = vi.fn(async (id: number, { content = '' }: NoteChanges) => {
    const error = this.fail();
    const answer = await this.answer(() => error ?? this.stored.set(id, content));
    if (error) return { success: false, error };
    this.show(id, content);
    return answer;
  });
  readonly findNote = (id: number) => this.list.get(id);

  /** A change that doesn't come from this page. */
  changeElsewhere(id: number, content: string): void {
    this.stored.set(id, content);
    this.show(id, content);
  }

  /** The texts of which the next start would make notes of their own. */
  getCopies(noteId: number): string[] {
    const drafts = [...this.drafts.values()].filter((draft) => draft.noteId === noteId);
    return drafts
      .map((draft) => String(draft.updates.content))
      .filter((text) => text !== this.stored.get(noteId));
  }

  /** Requests arrive in the order in which they were sent. */
  private async answer(change: () => unknown) {
    const previous = this.lastArrival;
    const arrival = Promise.all([previous, wait(this.delay())]).then(change);
    this.lastArrival = arrival;
    await arrival;
    await wait(this.delay());
    return { success: true } as const;
  }

  private show(id: number, content: string): void {
    this.list.set(id, { id, title: '', content, tags: [] as readonly string[] } as PageNote);
  }
}

async function wait(ms: number): Promise<void> {
  if (ms > 0) await new Promise((resolve) => setTimeout(resolve, ms));
}

/** A promise that the test settles at the moment it has chosen. */
export function openPromise() {
  let resolve = () => {};
  let reject = (_error: Error) => {};
  const promise = new Promise<void>((onResolve, onReject) => {
    resolve = onResolve;
    reject = onReject;
  });
  return { promise, resolve, reject };
}
