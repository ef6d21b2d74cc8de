import type { PageNote } from '../../../common/types/notes/note';
import { createLinkRenamer } from '../../store/main/notes/renameLinks';
import { onLinkRename } from '../../store/main/notes/renameNotices';
import type { NoteSource } from '../../store/saving/TextBase';
import { TextBase } from '../../store/saving/TextBase';
import { toOtherWindows } from '../../utils/toOtherWindows';
import { normalizeEditorMarkdown } from '../normalise/normalizeEditorMarkdown';
import { TextHistory, type TextHistoryRecord } from './TextHistory';

type NoteId = PageNote['id'];

/** Without a record, a window asks the others for theirs. */
interface Message {
  readonly noteId: NoteId;
  readonly record?: TextHistoryRecord;
}

const MOST_NOTES = 100;
const MOST_CHARACTERS = 20_000_000;

/** Of the notes that were edited last, here or in another window. The latest stands at the end. */
const histories = new Map<NoteId, TextHistory>();
/** Of the note that was opened last and is as it was then. */
let opened: { readonly noteId: NoteId; readonly history: TextHistory } | undefined;

const connect = toOtherWindows('zezar:text-histories', hear);

/**
 * How the text of a note came about while the program runs, in whichever editor and window. When somebody else has written
 * it, it begins anew.
 */
export function findTextHistory(noteId: NoteId, text: string): TextHistory {
  const known = histories.get(noteId);
  if (known && standsAt(known, text)) return known;
  const history = new TextHistory(text);
  opened = { noteId, history };
  send({ noteId });
  return history;
}

/** After each step. */
export function keepTextHistory(noteId: NoteId, history: TextHistory): void {
  followLinkRenames();
  histories.delete(noteId);
  histories.set(noteId, history);
}

/** Before the text is saved: the other windows take it in then. */
export function shareTextHistory(noteId: NoteId): void {
  const history = histories.get(noteId);
  if (history) send({ noteId, record: history.read() });
  forgetOldest();
}

/** For a text of the user's own that no editor shows. */
export function addStep(
  noteId: NoteId,
  { from, to }: { readonly from: string; readonly to: string },
): TextHistory {
  const history = findTextHistory(noteId, from);
  history.add(to, Date.now());
  keepTextHistory(noteId, history);
  shareTextHistory(noteId);
  return history;
}

/** Writes what is the user's own past the editors: undo leads back over it, too. */
export async function writeWithWayBack(
  notes: Pick<NoteSource, 'updateNote'>,
  noteId: NoteId,
  { from, to, known = from }: { readonly from: string; readonly to: string; readonly known?: string },
): Promise<void> {
  const history = addStep(noteId, { from, to });
  try {
    await new TextBase(known).save(notes, noteId, { content: to });
  } catch (error) {
    history.goTo(from, Date.now());
    throw error;
  }
}

function forgetOldest(): void {
  let notes = 0;
  let characters = 0;
  for (const [noteId, history] of [...histories].reverse()) {
    notes += 1;
    characters += history.size;
    if (notes > MOST_NOTES || (characters > MOST_CHARACTERS && notes > 1)) histories.delete(noteId);
  }
}

function standsAt(history: TextHistory, text: string): boolean {
  const shown = history.text;
  if (shown === text) return true;
  // What an editor shows and what is stored of it differ in marks that nobody sees.
  if (normalizeEditorMarkdown(shown) !== text) return false;
  history.rewrite((own) => (own === shown ? text : own));
  return true;
}

function send(message: Message): void {
  connect().postMessage(message);
}

function hear({ noteId, record }: Message): void {
  const known = histories.get(noteId);
  if (!record) {
    if (known) send({ noteId, record: known.read() });
    return;
  }
  if (known && known.read().changedAt >= record.changedAt) return;
  const history = new TextHistory(record.text);
  history.takeOver(record);
  const isShown =
    opened?.noteId === noteId && opened.history.isEmpty && standsAt(history, opened.history.text);
  if (isShown) opened?.history.takeOver(history.read());
  keepTextHistory(noteId, (isShown && opened?.history) || history);
}

let isFollowing = false;

/** Undo must not bring links back to a title that no note has any more. */
function followLinkRenames(): void {
  if (isFollowing) return;
  isFollowing = true;
  onLinkRename(({ oldTitle, newTitle }) => {
    const rename = createLinkRenamer(oldTitle, newTitle);
    for (const history of histories.values()) history.rewrite(rename);
  });
}
