import { toOtherWindows } from './toOtherWindows';

/** Between the window that opens for some words and the one in which the user went on typing until then. */
type Message =
  | { readonly type: 'ask'; readonly id: string; readonly place: string }
  | { readonly type: 'coming'; readonly id: string }
  | { readonly type: 'words'; readonly id: string; readonly words: string };

interface Offer {
  readonly place: string;
  readonly typing: Promise<string>;
  readonly claimed: (isClaimed: boolean) => void;
}

interface Claim {
  readonly coming: () => void;
  readonly arrived: (words: string) => void;
}

/** By then the other window would have opened. */
const LONGEST_WAIT_MS = 10_000;

let offers: readonly Offer[] = [];
const claims = new Map<string, Claim>();
const connect = toOtherWindows('zezar:early-words', hear);

/** Hands what is still being typed for a place to the window that opens there. Answers whether one has asked for it. */
export function offerWords(place: string, typing: Promise<string>): Promise<boolean> {
  connect();
  return new Promise((claimed) => {
    const offer = { place, typing, claimed };
    offers = [...offers, offer];
    void typing.then(() => setTimeout(() => settle(offer, false), LONGEST_WAIT_MS));
  });
}

/** Settles soon when such words are on their way, and never otherwise. They come once the user has left the other window. */
export function claimWords(place: string): Promise<{ readonly words: Promise<string> }> {
  const id = crypto.randomUUID();
  return new Promise((resolve) => {
    const words = new Promise<string>((arrived) => {
      claims.set(id, { coming: () => resolve({ words }), arrived });
    });
    connect().postMessage({ type: 'ask', id, place } satisfies Message);
  });
}

function settle(offer: Offer, isClaimed: boolean): void {
  offers = offers.filter((other) => other !== offer);
  offer.claimed(isClaimed);
}

function hear(message: Message): void {
  if (message.type === 'ask') void answer(message);
  else if (message.type === 'coming') claims.get(message.id)?.coming();
  else claims.get(message.id)?.arrived(message.words);
}

async function answer({ id, place }: Extract<Message, { type: 'ask' }>): Promise<void> {
  const offer = offers.find((candidate) => candidate.place === place);
  if (!offer) return;
  settle(offer, true);
  const tell = (message: Message) => connect().postMessage(message);
  tell({ type: 'coming', id });
  tell({ type: 'words', id, words: await offer.typing });
}
