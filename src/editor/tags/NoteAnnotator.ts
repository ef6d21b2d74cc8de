/*
 * Decides whether a note is worth a request to the AI, sends it, and passes the answer to
 * listeners. `annotate` is the way in: it looks up settings and note, drops out silently if
 * nothing is wanted or the same text was answered shortly before, and otherwise reports loading,
 * suggestions and the end of loading in that order. Two records by note id hold back repeated
 * requests, one for those under way and one for those answered.
 */
import { errorMessage } from '../../../common/errorMessage';
import type { PageNote } from '../../../common/types/notes/note';
import { findBridge, requireBridge } from '../../api/bridge';
import { readAllNotes } from '../../store/main/notes/AllNotes';
import { findNoteById } from '../../utils/notes/noteLookup';
import { isPlaceholderTitle } from '../../utils/notes/noteTitles';
import { parseTags } from '../../utils/notes/tags';

export interface AnnotationState {
  readonly loading: boolean;
  readonly error?: string;
}

export interface AnnotationListeners {
  readonly onSuggestTitle: (noteId: number, title: string) => void;
  readonly onSuggestTags: (noteId: number, tags: readonly string[]) => void;
  readonly onStateChange: (noteId: number, state: AnnotationState) => void;
}

interface Task {
  readonly note: PageNote;
  readonly libraryTags: readonly string[];
  readonly wantsTitle: boolean;
  readonly wantsTags: boolean;
}

/**
 * Counted without the blanks at either end.
 */
const SHORTEST_TEXT = 30;
const REPEAT_AFTER_MS = 60_000;
const FAILED = 'AI 整理失败';

/** Asks the AI for a title and tags, as far as its settings allow. It changes no note. */
export class NoteAnnotator {
  private readonly inFlight = new Set<number>();
  private readonly answered = new Map<number, { readonly contentHash: string; readonly ts: number }>();

  /**
   * A function rather than the listeners themselves, so that an answer reaches those that are
   * current when it arrives.
   */
  constructor(private readonly getListeners: () => AnnotationListeners) {}

  async annotate(noteId: number): Promise<void> {
    if (this.inFlight.has(noteId)) return;
    // Must come before the first `await`, or a second call could slip past the check above.
    this.inFlight.add(noteId);
    try {
      const task = await findTask(noteId);
      if (task && !this.isAnswered(task.note)) await this.ask(task);
    } catch (error) {
      console.error('[useAIAutoAnnotate] failed', error);
      // Lookups fail before loading was ever reported, requests after it. Either way this ends the
      // loading.
      this.getListeners().onStateChange(noteId, { loading: false, error: errorMessage(error) || FAILED });
    } finally {
      this.inFlight.delete(noteId);
    }
  }

  private isAnswered({ id, content }: PageNote): boolean {
    const last = this.answered.get(id);
    // Without an earlier answer the comparison already fails, so `last.ts` is never read from
    // undefined. An unchanged text is held back at 59,999 ms and asked about again at 60,000.
    return last?.contentHash === fingerprint(content) && Date.now() - last.ts < REPEAT_AFTER_MS;
  }

  private async ask({ note, libraryTags, wantsTitle, wantsTags }: Task): Promise<void> {
    const { id, title, content, tags: existingTags } = note;
    this.getListeners().onStateChange(id, { loading: true });
    const answer = await requireBridge().ai.autoAnnotate({ title, content, existingTags, libraryTags });
    const { onSuggestTitle, onSuggestTags, onStateChange } = this.getListeners();
    if (!answer.success) return onStateChange(id, { loading: false, error: answer.error || FAILED });

    // Only a successful answer is recorded, so a failure can be retried at once.
    this.answered.set(id, { contentHash: fingerprint(content), ts: Date.now() });
    const suggestedTitle = answer.data?.title?.trim();
    if (wantsTitle && suggestedTitle) onSuggestTitle(id, suggestedTitle);
    if (wantsTags && answer.data?.tags?.length) onSuggestTags(id, answer.data.tags);
    onStateChange(id, { loading: false });
  }
}

async function findTask(noteId: number): Promise<Task | undefined> {
  const config = await readConfig();
  if (!config?.enabled || !(config.autoTitleEnabled || config.autoTagsEnabled)) return undefined;
  const notes = await readAllNotes();
  const note = findNoteById(notes, noteId);
  if (!note || note.note_type === 'whiteboard' || (note.content ?? '').trim().length < SHORTEST_TEXT)
    return undefined;

  // A title that the user gave is left alone, whereas tags are wanted whatever the note has.
  const wantsTitle = config.autoTitleEnabled && isPlaceholderTitle(note.title);
  const wantsTags = config.autoTagsEnabled;
  if (!wantsTitle && !wantsTags) return undefined;
  return {
    note,
    wantsTitle,
    wantsTags,
    libraryTags: [...new Set(parseTags(notes.flatMap(({ tags }) => tags)))],
  };
}

/** Settings that can't be read count as switched off. */
async function readConfig() {
  const answer = await findBridge()
    ?.ai?.getConfig?.()
    .catch(() => undefined);
  return answer?.success ? answer.data : undefined;
}

/**
 * Texts of up to 64 characters go in whole, longer ones by their length and both ends, which
 * spares keeping the full content.
 */
function fingerprint(content: string): string {
  return `${content.length}:${content.slice(0, 64)}:${content.slice(-64)}`;
}
