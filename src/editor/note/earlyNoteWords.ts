import { errorMessage } from '../../../common/errorMessage';
import type { PageNote } from '../../../common/types/notes/note';
import { mainNoteWindow } from '../../store/saving/NoteWindow';
import { backgroundSaves } from '../../store/saving/pageSaves';
import { TextBase } from '../../store/saving/TextBase';
import { UnsavedText } from '../../store/saving/UnsavedText';
import { useStore } from '../../store/useStore';
import { catchWords, type EarlyWords, isTypingAhead, type Origin } from '../../ui/latePanel/EarlyWords';
import { splitAtPastes, writeWithPastes } from '../../ui/latePanel/earlyPastes';
import { ENTER } from '../../ui/latePanel/keySigns';
import { notifyError, notifyFailure } from '../../ui/notify/notify';

type NoteId = PageNote['id'];

/** Where the words go: the editor of an empty note, or the text or title in which the user goes on. */
export interface Writer {
  readonly field: Element;
  readonly focus: () => void;
  readonly write: (words: string) => void;
}

/** The note for whose editor the latest words wait. */
let awaited: { readonly noteId: NoteId; readonly welcome: (writer: Writer) => void } | undefined;
/** Told the text of this window's note. */
let tellOwnText = (_text: string | undefined) => {};

/**
 * The note is shown, and its editor on the way. When the user has gone on elsewhere before, the words are saved without it, behind
 * the text that the note has.
 */
export async function writeIn(noteId: NoteId, words: EarlyWords, present = ''): Promise<void> {
  words.letKeysAct();
  const welcomed = new Promise<Writer>((welcome) => {
    awaited = { noteId, welcome };
  });
  await Promise.race([words.left, welcomed]);
  if (awaited?.noteId === noteId) awaited = undefined;
  const text = await words.take();
  // Its input method may have been left in the middle of a word, and then no writer counts.
  const writer = await Promise.race([words.left, welcomed]);
  // The user may have left the note again before all words were there, or only just begun to type for the next one.
  if (!writer?.field.isConnected || isTypingAhead()) return saveWords(noteId, text, present);
  writer.focus();
  await writeWithPastes(toLines(text), writer.field, writer.write);
}

/** For a place that has come: gives it the focus and the words that were typed for it. */
export function welcomeWriter(noteId: NoteId, writer: Writer): void {
  if (awaited?.noteId === noteId) awaited.welcome(writer);
  // Otherwise the user is writing the next note already.
  else if (!isTypingAhead()) writer.focus();
}

/** For the page of a note window. Until its editor has come, the user types in the first field, and before in another window. */
export function expectEarlyWords(noteId: NoteId, first: Pick<Origin, 'area' | 'former'>): void {
  const ownText = new Promise<string | undefined>((resolve) => {
    tellOwnText = resolve;
  });
  const bring = async (words: EarlyWords) => {
    const text = await ownText;
    return text === undefined ? words.giveUp() : writeIn(noteId, words, text);
  };
  void catchWords(bring, first);
}

/** Then the note of this window is known. Without a text, as on a whiteboard, letters mean nothing to it. */
export function settleEarlyWords(text: string | undefined): void {
  tellOwnText(text);
}

/** `present` is what the note held when they were typed. */
export async function saveWords(noteId: NoteId, words: string, present = ''): Promise<void> {
  const typed = await toMarkdown(toLines(words));
  if (typed === '') return;
  const content = present === '' ? typed : `${present}\n\n${typed}`;
  const text = new UnsavedText({ noteId, base: new TextBase(present), buildUpdates: () => ({ content }) });
  await backgroundSaves.save(text, mainNoteWindow).catch((error) => notifyError(errorMessage(error)));
}

async function toMarkdown(words: string): Promise<string> {
  const isSource = useStore.getState().editorMode === 'markdown';
  const write = (typed: string) => (isSource ? typed : typed.replaceAll('\n', '\n\n'));
  const parts = splitAtPastes(words).map((part) =>
    typeof part === 'string' ? write(part) : readPasted(part),
  );
  return (await Promise.all(parts)).join('').replace(/^\n\n|\n\n$/g, '');
}

/** What isn't mere text stands by itself. */
async function readPasted(clipboard: DataTransfer): Promise<string> {
  const [{ readCopied }, { pasteToMarkdown }, { dropToMarkdown }] = await Promise.all([
    import('../source/readCopied'),
    import('../../markdown/paste/pasteToMarkdown'),
    import('../../markdown/paste/dropToMarkdown'),
  ]);
  try {
    const formatted = await (readCopied(clipboard) ?? pasteToMarkdown(clipboard));
    return formatted === undefined ? await dropToMarkdown(clipboard) : `\n\n${formatted}\n\n`;
  } catch (error) {
    notifyFailure(error, '粘贴失败');
    return clipboard.getData('text/plain');
  }
}

const toLines = (words: string) => words.replaceAll(ENTER, '\n');
