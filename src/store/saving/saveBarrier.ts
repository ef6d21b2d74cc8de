export interface FlushOptions {
  /** Given by the core, and by a page that tries a failed save again; other callers in the page have none. */
  readonly reason?: 'close' | 'sync' | 'assistant' | 'retry';
  /** The window that closes may only be put away. When it really goes, the core asks once more. */
  readonly mayStay?: boolean;
}

interface EditorFlush {
  readonly flush: (options: FlushOptions) => unknown;
  readonly priority: number;
  readonly isPending: () => boolean;
}

interface PendingSave {
  readonly promise: Promise<unknown>;
  hasFailed: boolean;
  hasOwner: boolean;
}

const editors = new Set<EditorFlush>();
const saves = new Map<string, PendingSave>();

/**
 * Takes part in every save of the whole page until the answered function is called. Lower priorities come first. A flush
 * that fails keeps the window open.
 */
export function registerEditorFlush(
  flush: EditorFlush['flush'],
  priority = 0,
  isPending: EditorFlush['isPending'] = () => false,
): () => void {
  const editor = { flush, priority, isPending };
  editors.add(editor);
  return () => {
    editors.delete(editor);
  };
}

/** The page isn't saved before this save is. After a failure that holds until its owner records a newer save. */
export function trackPendingSave(owner: string, promise: Promise<unknown>): void {
  const save: PendingSave = { promise, hasFailed: false, hasOwner: true };
  saves.set(owner, save);
  const forget = () => {
    if (saves.get(owner) === save) saves.delete(owner);
  };
  promise.then(forget, () => {
    save.hasFailed = true;
    if (!save.hasOwner) forget();
  });
}

/** For an owner that no longer answers for its text: its running save is still waited for, whatever comes of it. */
export function disownPendingSave(owner: string): void {
  const save = saves.get(owner);
  if (!save) return;
  save.hasOwner = false;
  if (save.hasFailed) saves.delete(owner);
}

/**
 * The page isn't saved before this work has ended, whatever comes of it: a pasted file, say, is stored before the text names
 * it. The work itself must not wait for the page to be saved.
 */
export function finishBeforeSaving<Result>(work: Promise<Result>): Promise<Result> {
  const owner = crypto.randomUUID();
  trackPendingSave(owner, work);
  disownPendingSave(owner);
  return work;
}

/** Settles when everything typed in this page is saved; fails with the first failure. */
export async function flushEditorSaves(options: FlushOptions = {}): Promise<void> {
  let isQuiet: boolean;
  do {
    await runFlushes(options);
    // What a save without an owner leaves behind is for the flushes to judge, so another round follows.
    isQuiet = saves.size === 0;
    while (saves.size > 0) await Promise.all([...saves.values()].map(settle));
  } while (!isQuiet || [...editors].some((editor) => editor.isPending()));
}

async function runFlushes(options: FlushOptions): Promise<void> {
  const inOrder = [...editors].sort((one, other) => one.priority - other.priority);
  for (const editor of inOrder) {
    if (editors.has(editor)) await editor.flush(options);
  }
}

async function settle(save: PendingSave): Promise<void> {
  try {
    await save.promise;
  } catch (error) {
    if (save.hasOwner) throw error;
  }
}

// The core calls these before it closes the window, quits or starts a sync.
Object.assign(globalThis, { __flushEditorSaves: flushEditorSaves, __saveBeforeClose: flushEditorSaves });
