import { useCallback, useEffect, useRef, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { followUser } from '../../store/followUser';
import type { SnackbarState } from '../../ui/notify/useSnackbar';
import { NOTE_FILE_DEFAULT_EXTENSIONS, refreshNoteFileExtensions } from './acceptedFiles';
import { watchFileDrops } from './watchFileDrops';

const TYPES_CHANGED = 'zezar:file-types-changed';

/** Imports what is dropped on the window or handed to `importFiles`. What comes meanwhile waits in line. */
export function useNoteFileImport() {
  const [result, setResult] = useState<SnackbarState>({ open: false, message: '', severity: 'success' });
  const line = useRef<File[]>([]);
  const isBusy = useRef(false);
  const hasGoneOn = useRef<() => boolean>(() => false);

  const importFiles = useCallback(async (files: readonly File[]) => {
    if (files.length === 0) return;
    hasGoneOn.current = followUser(); // Loading what follows takes a while, too.
    line.current.push(...files);
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      const { importFilesAsNotes } = await import('./importFilesAsNotes');
      while (line.current.length > 0) {
        const answer = await importFilesAsNotes(line.current, () => hasGoneOn.current());
        setResult((last) => follow(last, answer));
      }
    } catch (error) {
      line.current = [];
      const failure = { severity: 'error', message: errorMessage(error) } as const;
      setResult((last) => follow(last, failure));
    } finally {
      isBusy.current = false;
    }
  }, []);
  useEffect(() => watchFileDrops(importFiles), [importFiles]);

  return { importFiles, result, closeResult: () => setResult((last) => ({ ...last, open: false })) };
}

/** What names a refused file stays in the notice until it has been read, or its time is over. */
function follow(last: SnackbarState, next: Pick<SnackbarState, 'severity' | 'message'>): SnackbarState {
  if (!last.open || last.severity === 'success') return { open: true, ...next };
  const severity = next.severity === 'success' ? last.severity : next.severity;
  return { open: true, severity, message: `${last.message}；${next.message}` };
}

/** The filter of the file chooser. It follows the file types that are enabled in the settings. */
export function useAcceptList(): string {
  const [extensions, setExtensions] = useState(NOTE_FILE_DEFAULT_EXTENSIONS);
  useEffect(() => {
    const refresh = () => void refreshNoteFileExtensions().then(setExtensions);
    refresh();
    window.addEventListener(TYPES_CHANGED, refresh);
    return () => window.removeEventListener(TYPES_CHANGED, refresh);
  }, []);
  return extensions.map((extension) => `.${extension}`).join(',');
}
