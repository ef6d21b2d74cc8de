import { useCallback, useEffect, useRef, useState } from 'react';
import type { LongWorkEnding } from '../../../common/types/system/longWork';
import { followUser } from '../../store/followUser';
import { runLongWork } from '../../store/longWork';
import { NOTE_FILE_DEFAULT_EXTENSIONS, refreshNoteFileExtensions } from './acceptedFiles';
import { watchFileDrops } from './watchFileDrops';

const TYPES_CHANGED = 'zezar:file-types-changed';

/** Imports what is dropped on the window or handed to the answered function. What comes meanwhile waits in line. */
export function useNoteFileImport() {
  const line = useRef<File[]>([]);
  const isBusy = useRef(false);
  const hasGoneOn = useRef<() => boolean>(() => false);

  const importFiles = useCallback(async (files: readonly File[]) => {
    if (files.length === 0) return;
    hasGoneOn.current = followUser(); // Loading what follows takes a while, too.
    line.current.push(...files);
    if (isBusy.current) return;
    isBusy.current = true;
    while (line.current.length > 0) {
      await runLongWork('fileImport', () => importLine(line, () => hasGoneOn.current()));
    }
    isBusy.current = false;
  }, []);
  useEffect(() => watchFileDrops(importFiles), [importFiles]);
  return importFiles;
}

async function importLine(line: { current: File[] }, hasGoneOn: () => boolean): Promise<LongWorkEnding> {
  try {
    const { importFilesAsNotes } = await import('./importFilesAsNotes');
    return await importFilesAsNotes(line.current, hasGoneOn);
  } catch (error) {
    line.current = [];
    throw error;
  }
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
