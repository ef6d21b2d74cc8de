import { Suspense, useState } from 'react';
import { lazily } from '../../utils/lazily';
import type { NoteNavigatorProps } from './NoteNavigator';

const NoteNavigator = lazily(() => import('./NoteNavigator'), 'NoteNavigator');

/** Loads the navigator when it is first opened. From then on it stays, to fade out and to keep its place. */
export function LazyNoteNavigator(props: NoteNavigatorProps) {
  const [isWanted, setIsWanted] = useState(false);
  if (props.open && !isWanted) setIsWanted(true);
  return <Suspense>{isWanted && <NoteNavigator {...props} />}</Suspense>;
}
