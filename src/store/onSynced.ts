import { findBridge } from '../api/bridge';
import { joinEndings } from '../utils/joinEndings';

/**
 * Calls back when settings may have come from another computer; a pass that fails may have taken them in before. Who shows a
 * record of several values reads it anew then, or the next change here would take theirs back. Answers how to end it.
 */
export function onSynced(hear: () => void): () => void {
  const { sync } = findBridge() ?? {};
  return joinEndings(
    sync?.onSyncComplete?.(() => hear()),
    sync?.onSyncError?.(() => hear()),
  );
}
