/*
 * Passes the note's start data to the frame and sets the editor inside it; the editor itself gets
 * no props from here.
 */
import { NoteEditor } from '../editor/NoteEditor';
import { FramedWindow } from './FramedWindow';
import type { WindowStart } from './readWindowStart';

interface NoteWindowProps {
  readonly note: Extract<WindowStart, { windowType: 'note' }>['windowData'];
}

/** One note, and nothing around it. */
export function NoteWindow({ note }: NoteWindowProps) {
  return (
    <FramedWindow windowType="note" windowData={note}>
      <NoteEditor />
    </FramedWindow>
  );
}
