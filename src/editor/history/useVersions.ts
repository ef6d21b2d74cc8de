/*
 * Loads the list of versions of a note, then the full content of the selected one, and can restore
 * that one. The first effect brings the list, whose first entry is selected by default, and a
 * selected id starts the second effect. Both requests pass through a guard that drops outcomes
 * after cleanup, so a slow answer to an earlier choice cannot replace a later one.
 */
import { useEffect, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { NoteHistory, NoteVersion } from '../../../common/types/notes/noteHistory';
import { getNoteVersionApi, getNoteVersionsApi, restoreNoteVersionApi } from '../../api/notes';

/**
 * Stands in until the list arrives. A failed request stores it too, because an undefined history
 * counts as loading.
 */
const NO_HISTORY: NoteHistory = {
  versions: [],
  revision: '',
  policy: { enabled: false, intervalSeconds: 60, limit: 50 },
};

/** The versions of a note as they were when this was first asked, and the one that is chosen among them. */
export function useVersions(noteId: number) {
  const [history, setHistory] = useState<NoteHistory>();
  const [chosenId, setChosenId] = useState<number>();
  const [loaded, setLoaded] = useState<NoteVersion>();
  const [isRestoring, setIsRestoring] = useState(false);
  const [error, setError] = useState('');
  const { versions, revision, policy } = history ?? NO_HISTORY;
  // Stays undefined for an empty list, and then no version is requested and a restore does
  // nothing.
  const selectedId = chosenId ?? versions[0]?.id;

  useEffect(
    () =>
      whileWanted(getNoteVersionsApi(noteId), setHistory, (message) => {
        setHistory(NO_HISTORY);
        setError(message);
      }),
    [noteId],
  );
  useEffect(() => {
    if (selectedId === undefined) return undefined;
    return whileWanted(getNoteVersionApi(noteId, selectedId), setLoaded, setError);
  }, [noteId, selectedId]);

  const restore = async (finish: (restored: NoteRecord) => Promise<void>) => {
    if (selectedId === undefined) return;
    setIsRestoring(true);
    setError('');
    try {
      // The revision is the one that came with the list. As the caller's finish is awaited here,
      // its failure is shown like one of the request, and the restoring state lasts until it is
      // done.
      await finish(await restoreNoteVersionApi(noteId, selectedId, revision));
    } catch (failure) {
      setError(errorMessage(failure));
    } finally {
      setIsRestoring(false);
    }
  };

  return {
    isLoading: history === undefined,
    versions,
    policy,
    selectedId,
    /** Missing while it is on its way. */
    version: loaded?.id === selectedId ? loaded : undefined,
    isRestoring,
    error,
    select: setChosenId,
    restore,
  };
}

/** Hands the outcome on, unless the answered function was called before it came. */
function whileWanted<Answer>(
  request: Promise<Answer>,
  onAnswer: (answer: Answer) => void,
  onFailure: (message: string) => void,
): () => void {
  let isWanted = true;
  request.then(
    (answer) => isWanted && onAnswer(answer),
    (error) => isWanted && onFailure(errorMessage(error)),
  );
  // Serves as the cleanup of an effect. The request itself runs on.
  return () => {
    isWanted = false;
  };
}
