/*
 * Shows the dialog for one insertion, a note picker or a source editor for SVG and Mermaid, and
 * commits what comes of it. Both dialogs go through `insert`, which waits for a scene edit to be
 * prepared and then applies it to the open board's drawing.
 */
import { useTheme } from '@mui/material/styles';
import { NotePickerDialog } from '../../ui/notePicker/NotePickerDialog';
import type { WhiteboardEditing } from '../editing/WhiteboardEditing';
import { readDrawing } from '../scene/componentScene';
import { drawMermaid, drawSvg, type SceneEdit } from './insertDiagrams';
import { drawNoteCard } from './noteCards';
import { SourceDialog } from './SourceDialog';
import { SvgPreview } from './SvgPreview';
import { SOURCE_DIALOG_TEXTS } from './sourceDialogTexts';
import type { Insertion } from './useInsertion';

interface InsertionDialogsProps {
  readonly editing: WhiteboardEditing;
  readonly insertion: Insertion;
  readonly onClose: () => void;
}

/** Asks what to insert, and writes it into the whiteboard. */
export function InsertionDialogs({ editing, insertion, onClose }: InsertionDialogsProps) {
  const { palette } = useTheme();
  const insert = async (prepare: () => SceneEdit | Promise<SceneEdit>) => {
    const board = editing.openBoard;
    const edit = await prepare();
    // Read only after the wait, so the edit builds on what the user has drawn meanwhile. If
    // another board was opened, the error goes back to the dialog's callback and nothing is
    // written.
    const { api } = editing.store.getState();
    if (!api || editing.openBoard !== board) throw new Error('画布已切换或关闭，请重新发起生成');
    await editing.commitScene(edit(readDrawing(api)));
  };

  if (insertion.kind === 'note') {
    return (
      <NotePickerDialog
        open
        excludeId={editing.openBoard?.note.id}
        onSelect={(note) => insert(() => drawNoteCard(note, palette.primary.main))}
        onClose={onClose}
      />
    );
  }

  // Without an `id` a new diagram is made. With one, the dialog shows its texts for editing and
  // the id is passed on to the drawing function.
  const { kind, id, source } = insertion;
  const draw = (code: string) =>
    kind === 'svg' ? drawSvg(code, id) : drawMermaid(code, editing.getStyle(), id);
  return (
    <SourceDialog
      texts={SOURCE_DIALOG_TEXTS[kind][id === undefined ? 'create' : 'edit']}
      initialSource={source}
      Preview={kind === 'svg' ? SvgPreview : undefined}
      onSubmit={(code) => insert(() => draw(code))}
      onClose={onClose}
    />
  );
}
