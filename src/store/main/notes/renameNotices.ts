import type { LinkRename } from '../../../../common/markdown/renameLinks';
import { findBridge } from '../../../api/bridge';
import { wordUnderWay } from '../../saving/wordUnderWay';

type Listener = (rename: LinkRename) => void;

const listeners = new Set<Listener>();
/** Those that came while an input method was making a word. */
const waiting: LinkRename[] = [];
let isFollowing = false;

/** For editors, in any window: text that they haven't saved yet would bring the old links back. Answers how to end it. */
export function onLinkRename(listener: Listener): () => void {
  if (!isFollowing) findBridge()?.notes?.onLinksRenamed?.(announceLinkRename);
  isFollowing = true;
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

export function announceLinkRename(rename: LinkRename): void {
  waiting.push(rename);
  if (waiting.length > 1) return;
  const word = wordUnderWay();
  if (word) void word.then(tellAll);
  else tellAll();
}

function tellAll(): void {
  for (const rename of waiting.splice(0)) for (const listener of listeners) listener(rename);
}
