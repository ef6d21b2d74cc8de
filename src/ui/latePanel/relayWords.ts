import { readStored, writeStored } from '../../utils/pageStorage';
import { toOtherWindows } from '../../utils/toOtherWindows';
import { packPastes, unpackPastes } from './earlyPastes';

/** Between the window that opens for some words and the one in which the user went on typing until then. */
interface Message {
  /** Of the window that opens: a note can get a second one while the first still stores its words. */
  readonly claim: string;
  readonly content: 'asked' | 'coming' | 'stored' | ReturnType<typeof packPastes>;
}

/** What the user has typed for a place in another window. `confirm` tells that it is stored. */
export interface FormerWords {
  readonly words: Promise<string>;
  /** Whether another window has told that it has some. */
  readonly areComing: () => boolean;
  readonly confirm: () => void;
}

/** By then the other window would have opened, or would have sent them. */
const LONGEST_WAIT_MS = 10_000;
/** A window that has asked for them stands, and stores them as soon as its editor has come. */
const STORING_MS = 60_000;
/** A window that closes too doesn't need longer. */
const LAST_WAIT_MS = 3000;

/**
 * Hands what is still being typed for a place to the window that opens there. Answers whether that has stored it. When this
 * window closes, only one that has asked before is waited for.
 */
export function offerWords(place: string, typing: Promise<string>, closing: Promise<void>): Promise<boolean> {
  return new Promise((resolve) => {
    let claim: string | undefined;
    const takeBack = markOffer(place);
    const end = (areStored: boolean) => {
      takeBack();
      line.close();
      resolve(areStored);
    };
    const line = openLine(place, async (message) => {
      if (message.content === 'stored' && message.claim === claim) end(true);
      if (message.content !== 'asked' || claim) return;
      claim = message.claim;
      void navigator.locks.request(claim, () => end(false)); // The window has gone.
      line.postMessage({ claim, content: 'coming' } satisfies Message);
      const words = await typing;
      line.postMessage({ claim, content: packPastes(words) } satisfies Message);
    });
    void typing.then(() => setTimeout(end, claim ? STORING_MS : LONGEST_WAIT_MS, false));
    void closing.then(() => setTimeout(end, claim ? LAST_WAIT_MS : 0, false));
  });
}

/** Asks for such words. Another window that has some tells so within `patience`, or has left a mark and may be busy. */
export function claimWords(place: string, patience: number): FormerWords {
  const claim = crypto.randomUUID();
  let areComing = false;
  let confirm = () => {};
  const words = new Promise<string>((resolve) => {
    const giveUp = () => {
      line.close();
      resolve('');
    };
    let timer = setTimeout(giveUp, takeMark(place) ? LONGEST_WAIT_MS : patience);
    const line = openLine(place, ({ claim: answered, content }) => {
      if (answered !== claim || content === 'asked' || content === 'stored') return;
      clearTimeout(timer);
      if (content === 'coming') {
        areComing = true;
        timer = setTimeout(giveUp, LONGEST_WAIT_MS);
        return;
      }
      confirm = () => {
        line.postMessage({ claim, content: 'stored' } satisfies Message);
        line.close();
      };
      resolve(unpackPastes(content));
    });
    // Held for as long as this window lives.
    void navigator.locks.request(claim, () => {
      line.postMessage({ claim, content: 'asked' } satisfies Message);
      return new Promise(() => {});
    });
  });
  return { words, areComing: () => areComing, confirm: () => confirm() };
}

const markOf = (place: string) => `zezar-early-words-${place}`;

/** Answers how to remove it. */
function markOffer(place: string): () => void {
  const mark = crypto.randomUUID();
  writeStored(markOf(place), mark);
  return () => {
    if (readStored(markOf(place)) === mark) localStorage.removeItem(markOf(place));
  };
}

/** One that a crash has left behind counts only once. */
function takeMark(place: string): boolean {
  const isThere = readStored(markOf(place)) !== null;
  localStorage.removeItem(markOf(place));
  return isThere;
}

function openLine(place: string, hear: (message: Message) => void): BroadcastChannel {
  return toOtherWindows(`zezar:early-words:${place}`, hear)();
}
