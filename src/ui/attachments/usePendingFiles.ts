/*
 * Keeps the list of stored files as a JSON string under the given place and turns it back into a
 * list for the field. `add` stores the files first and appends them after that, so a chip appears
 * only for a file that has a path.
 */
import { useMemo, useState } from 'react';
import { storeEach } from '../../markdown/paste/storeEach';
import { makeId } from '../../store/main/makeId';
import { finishBeforeSaving } from '../../store/saving/saveBarrier';
import { useWaitingWords } from '../../store/waitingWords';
import { type PendingAttachment, storeFile } from './storeFile';

type Files = readonly PendingAttachment[];

/** The files beside the words of a field. They wait there until both are sent, also for the next start. */
export function usePendingFiles(place: string) {
  const [kept, keep] = useWaitingWords(place);
  const [isStoring, setStoring] = useState(false);
  const files = useMemo(() => readFiles(kept), [kept]);
  // Edits start from the text as it is at that moment, not from `files` of the last render: a file
  // removed while others are being stored stays removed.
  const change = (edit: (files: Files) => Files) =>
    keep((now) => {
      const next = edit(readFiles(now));
      // An empty list is kept as an empty string, not as "[]", which `readFiles` turns back into
      // no files.
      return next.length > 0 ? JSON.stringify(next) : '';
    });

  const add = async (given: readonly File[]) => {
    setStoring(true);
    const stored = await finishBeforeSaving(storeEach(given, storeFile));
    change((now) => [...now, ...stored.map((file) => ({ ...file, id: makeId() }))]);
    setStoring(false);
  };
  const remove = (...ids: readonly string[]) => change((now) => now.filter(({ id }) => !ids.includes(id)));
  return { files, isStoring, add, remove };
}

function readFiles(kept: string): Files {
  return kept === '' ? [] : JSON.parse(kept);
}
