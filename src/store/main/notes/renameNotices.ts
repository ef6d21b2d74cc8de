/** Links to one title are being given another. */
export interface LinkRename {
  readonly oldTitle: string;
  readonly newTitle: string;
}

type Listener = (rename: LinkRename) => void;

const listeners = new Set<Listener>();
let otherWindows: BroadcastChannel | undefined;

/** For editors, in any window: text that they haven't saved yet would bring the old links back. Answers how to end it. */
export function onLinkRename(listener: Listener): () => void {
  connect();
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

export function announceLinkRename(rename: LinkRename): void {
  tellListeners(rename);
  connect().postMessage(rename);
}

function connect(): BroadcastChannel {
  if (!otherWindows) {
    otherWindows = new BroadcastChannel('zezar:link-renames');
    otherWindows.onmessage = ({ data }: MessageEvent<LinkRename>) => tellListeners(data);
  }
  return otherWindows;
}

function tellListeners(rename: LinkRename): void {
  for (const listener of listeners) listener(rename);
}
