import { LatePanel } from '../../ui/latePanel/LatePanel';
import { lazily } from '../../utils/lazily';
import type { NoteNavigatorProps } from './NoteNavigator';

const NoteNavigator = lazily(() => import('./NoteNavigator'), 'NoteNavigator');

/** Loads the navigator late. From then on it stays, to fade out and to keep its place. */
export function LazyNoteNavigator(props: NoteNavigatorProps) {
  return (
    <LatePanel isOpen={props.open} onClose={props.onClose}>
      <NoteNavigator {...props} />
    </LatePanel>
  );
}
