import { toOtherWindows } from './toOtherWindows';

/** Between the window that opens for some words and the one in which the user went on typing until then. */
type Message = 'asked' | 'coming' | { readonly words: string };

/** By then the other window would have opened. */
const LONGEST_WAIT_MS = 10_000;

/** Hands what is still being typed for a place to the window that opens there. Answers whether one has asked for it. */
export function offerWords(place: string, typing: Promise<string>): Promise<boolean> {
  return new Promise((claimed) => {
    let isClaimed = false;
    const line = openLine(place, async (message) => {
      if (message !== 'asked' || isClaimed) return;
      isClaimed = true;
      claimed(true);
      line.postMessage('coming' satisfies Message);
      line.postMessage({ words: await typing } satisfies Message);
      line.close();
    });
    const end = () => {
      if (isClaimed) return;
      line.close();
      claimed(false);
    };
    void typing.then(() => setTimeout(end, LONGEST_WAIT_MS));
  });
}

/** Settles soon when such words are on their way, and never otherwise. They come once the user has left the other window. */
export function claimWords(place: string): Promise<{ readonly words: Promise<string> }> {
  return new Promise((coming) => {
    let areComing = false;
    const words = new Promise<string>((arrived) => {
      const line = openLine(place, (message) => {
        if (message === 'coming') {
          areComing = true;
          coming({ words });
        } else if (message !== 'asked') {
          line.close();
          arrived(message.words);
        }
      });
      line.postMessage('asked' satisfies Message);
      setTimeout(() => areComing || line.close(), LONGEST_WAIT_MS);
    });
  });
}

function openLine(place: string, hear: (message: Message) => void): BroadcastChannel {
  return toOtherWindows(`zezar:early-words:${place}`, hear)();
}
