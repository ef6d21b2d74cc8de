import { create } from 'zustand';
import { regainUnsent, storeUnsent } from './unsentItems';

type Words = Readonly<Record<string, string>>;

const PREFIX = 'zezar-waiting-words:';

/** Those that this window has changed, or heard of. */
const useWords = create<Words>(() => ({}));
const hear = (key: string | null) => {
  // Not the event's own value: while it was on its way, more may have been typed here.
  if (key?.startsWith(PREFIX)) useWords.setState({ [key.slice(PREFIX.length)]: readStored(key) });
};
globalThis.addEventListener?.('storage', ({ key }) => hear(key));
void regainUnsent.then((keys) => keys.forEach(hear));

/** What was typed in a place and not sent. It waits there, also for the next start, and is the same in all windows. */
export function readWaitingWords(place: string): string {
  return find(useWords.getState(), place);
}

export function keepWaitingWords(place: string, text: string): void {
  if (text === readWaitingWords(place)) return;
  useWords.setState({ [place]: text });
  storeUnsent(PREFIX + place, text);
}

/** Calls back after each change, here or in another window. Answers how to end it. */
export const followWaitingWords = (hear: () => void) => useWords.subscribe(hear);

export function useWaitingWords(place: string) {
  const text = useWords((words) => find(words, place));
  const setText = (change: string | ((now: string) => string)) =>
    keepWaitingWords(place, typeof change === 'string' ? change : change(readWaitingWords(place)));
  return [text, setText] as const;
}

interface Conversation {
  readonly conversationId: string | null;
  readonly noteId?: number | string | null;
}

/** The place of a question to the assistant. The first message begins a conversation where there is none. */
export function questionIn({ conversationId, noteId }: Conversation): string {
  return `question ${conversationId ?? `note ${noteId}`}`;
}

function find(words: Words, place: string): string {
  return words[place] ?? readStored(PREFIX + place);
}

function readStored(key: string): string {
  return localStorage.getItem(key) ?? '';
}
