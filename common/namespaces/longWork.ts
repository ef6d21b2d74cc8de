import { ask, listener } from '../bridgeMembers';
import type { LongWorkEnding, LongWorkKind, LongWorkState } from '../types/system/longWork';

export const longWorkMembers = {
  /** From then on the page hears of changes, and shows endings. The first one learns what the last run has left unfinished. */
  follow: ask('long-work:follow')<() => LongWorkState & { readonly unfinished: readonly LongWorkKind[] }>(),
  onChanged: listener('long-work:changed')<LongWorkState>(),
  /** For the page of the window in which the user is. */
  onEnded: listener('long-work:ended')<LongWorkEnding>(),
  /** The id is the page's own. */
  begin: ask('long-work:begin')<(id: string, kind: LongWorkKind) => void>(),
  /** A problem keeps the program from quitting, so that the user can read of it. */
  end: ask('long-work:end')<(id: string, outcome: { readonly hasProblem: boolean }) => void>(),
  /** Has it shown in the window where the user is by now. False when that is the page's own, which knows best how. */
  tell: ask('long-work:tell')<(ending: LongWorkEnding) => boolean>(),
  /** The user's answer while the program waits: it quits at once, or not at all. */
  decideQuit: ask('long-work:decide-quit')<(quitsNow: boolean) => void>(),
} as const;
