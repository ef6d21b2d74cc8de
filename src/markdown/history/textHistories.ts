import { isKeptIn } from '../../../common/markdown/renameLinks';
import type { PageNote } from '../../../common/types/notes/note';
import { onLinkRename } from '../../store/main/notes/renameNotices';
import type { NoteSource } from '../../store/saving/TextBase';
import { TextBase } from '../../store/saving/TextBase';
import { toOtherWindows } from '../../utils/toOtherWindows';
import { normalizeEditorMarkdown } from '../normalise/normalizeEditorMarkdown';
import {
  addText,
  beginHistory,
  measureHistory,
  type RichTextSteps,
  renameLinks,
  type TextHistory,
  takeStep,
  type Way,
} from './TextHistory';

/** The rich-text editor also shows texts that are no notes. Nothing is kept of those. */
type NoteId = PageNote['id'] | string | null;

/** Without a history, a window asks the others for theirs. */
interface Message {
  readonly noteId: NoteId;
  readonly history?: TextHistory;
  /** What the window that asks shows. */
  readonly text?: string;
}

/** A rich-text editor keeps its steps to itself as long as nobody else needs them. */
interface RichTextEditor {
  readonly noteId: NoteId;
  readonly leaveSteps: () => void;
  readonly endStep: () => void;
  readonly regainSteps: () => void;
}

const MOST_NOTES = 100;
const MOST_CHARACTERS = 20_000_000;

/** Of the notes that were shown or edited last, here or in another window. The latest stands at the end. */
const histories = new Map<NoteId, TextHistory>();
let openEditor: RichTextEditor | undefined;
let isFollowing = false;

const connect = toOtherWindows<Message>('zezar:text-histories', hear);

/** Goes on from the steps that have led to this text while the program runs, in whichever editor and window. */
export function beginSteps(noteId: NoteId, text: string): void {
  followLinkRenames();
  const known = histories.get(noteId);
  // Undo never leads back over what somebody else has written.
  const history = known?.text === text ? known : beginHistory(text);
  keep(noteId, history);
  forgetOldest();
  if (history.changedAt === 0) connect().postMessage({ noteId, text });
}

export function addStep(noteId: NoteId, text: string): void {
  const history = histories.get(noteId);
  if (history) keep(noteId, addText(history, text, Date.now()));
}

/** For what is pasted right after typing. */
export function closeStep(noteId: NoteId): void {
  const history = histories.get(noteId);
  if (history) keep(noteId, { ...history, isStepOver: true });
}

/** Answers the text to which the next step has led. */
export function goStep(noteId: NoteId, way: Way): string | undefined {
  const known = histories.get(noteId);
  const history = known && takeStep(known, way, Date.now());
  if (history) keep(noteId, history);
  return history?.text;
}

/** Before the text is saved: the other windows take it in then. */
export function shareSteps(noteId: NoteId): void {
  const history = histories.get(noteId);
  if (history && history.changedAt > 0) connect().postMessage({ noteId, history });
}

/** For a text of the user's own that no editor shows. */
export function addStepPastEditor(noteId: NoteId, from: string, to: string): void {
  beginSteps(noteId, from);
  addStep(noteId, to);
  shareSteps(noteId);
}

/** Writes what is the user's own past the editors: undo leads back over it, too. */
export async function writeWithWayBack(
  notes: Pick<NoteSource, 'updateNote'>,
  noteId: PageNote['id'],
  { from, to, known = from }: { readonly from: string; readonly to: string; readonly known?: string },
): Promise<void> {
  addStepPastEditor(noteId, from, to);
  try {
    await new TextBase(known).save(notes, noteId, { content: to });
  } catch (error) {
    goStep(noteId, 'undo');
    throw error;
  }
}

/** Answers how to end it. */
export function offerRichTextSteps(editor: RichTextEditor): () => void {
  openEditor = editor;
  return () => {
    if (openEditor === editor) openEditor = undefined;
  };
}

/** Before a text comes in its place that can be undone there. */
export function endRichTextStep(noteId: NoteId): void {
  if (openEditor?.noteId === noteId) openEditor.endStep();
}

export function leaveRichText(noteId: NoteId, steps: RichTextSteps): void {
  addStep(noteId, steps.text);
  const history = histories.get(noteId);
  if (history) keep(noteId, { ...history, richText: steps, changedAt: history.changedAt + 1 });
}

/** Where the editor of this text begins, unless that is here. What has changed since is one further step there. */
export function findRichText(noteId: NoteId, present: string): RichTextSteps | undefined {
  const { first, text, richText } = histories.get(noteId) ?? beginHistory(present);
  if (text !== present) return undefined;
  if (richText || text === first) return richText;
  return { text: first, spellings: [first], spelling: 0, formerRenames: [], renames: [] };
}

function keep(noteId: NoteId, history: TextHistory): void {
  histories.delete(noteId);
  histories.set(noteId, history);
}

function hear({ noteId, history, text }: Message): void {
  if (!history) {
    if (openEditor?.noteId === noteId) openEditor.leaveSteps();
    // Steps that lead to another text would lead back over what somebody else has written there.
    if (normalizeEditorMarkdown(histories.get(noteId)?.text ?? '') === text) shareSteps(noteId);
  } else if ((histories.get(noteId)?.changedAt ?? 0) < history.changedAt) {
    keep(noteId, history);
    if (openEditor?.noteId === noteId) openEditor.regainSteps();
  }
}

function followLinkRenames(): void {
  if (isFollowing) return;
  isFollowing = true;
  onLinkRename((rename) => {
    for (const [noteId, history] of histories)
      if (!isKeptIn(noteId, rename)) histories.set(noteId, renameLinks(history, rename));
  });
}

function forgetOldest(): void {
  let notes = 0;
  let characters = 0;
  for (const [noteId, history] of [...histories].reverse()) {
    notes += Number(history.changedAt > 0);
    characters += measureHistory(history);
    if (notes > MOST_NOTES || (characters > MOST_CHARACTERS && notes > 1)) histories.delete(noteId);
  }
}
