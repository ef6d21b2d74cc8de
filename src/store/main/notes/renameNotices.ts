import type { LinkRename } from '../../../../common/markdown/renameLinks';
import { findBridge } from '../../../api/bridge';

type Listener = (rename: LinkRename) => void;

const listeners = new Set<Listener>();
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
  for (const listener of listeners) listener(rename);
}
