import { useEffect, useState } from 'react';
import { useStore } from '../../store/useStore';

type FirstLoad = 'unneeded' | 'running' | 'done';

/** A page that has no notes yet loads them. */
export function useFirstLoad(): FirstLoad {
  const [load, setLoad] = useState<FirstLoad>(() =>
    useStore.getState().notes.length === 0 ? 'running' : 'unneeded',
  );
  useEffect(() => {
    if (load === 'running')
      void useStore
        .getState()
        .loadNotes()
        .then(() => setLoad('done'));
  }, [load]);
  // The first notes can be there long before the last.
  const hasNotes = useStore((state) => state.notes.length > 0);
  return load === 'running' && hasNotes ? 'done' : load;
}
