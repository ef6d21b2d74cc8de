/*
 * Connects the assistant's panel to the standalone context, which supplies the notes, the
 * selection and the functions to update and load, while the caller holds the switch that opens and
 * closes it.
 */
import type { RefObject } from 'react';
import { LazyAiCommandCenter } from '../../ai/commandCenter/LazyAiCommandCenter';
import { useStandaloneContext } from '../../store/standaloneContext';
import type { AssistantSwitch } from './useAssistantSwitch';
import { usePanelPlace } from './usePanelPlace';

interface NoteWindowAssistantProps {
  readonly assistant: AssistantSwitch;
  readonly editor: RefObject<HTMLElement | null>;
}

/** The assistant's panel of a window that shows one note. */
export function NoteWindowAssistant({ assistant, editor }: NoteWindowAssistantProps) {
  // Loading is narrowed to the selected note. Without a selection nothing is loaded, and the
  // promise resolves to `false`.
  const { notes, selectedNoteId, updateNote, loadNote } = useStandaloneContext();
  return (
    <LazyAiCommandCenter
      open={assistant.isOpen}
      onClose={() => assistant.setOpen(false)}
      portalContainer={usePanelPlace(editor)}
      notesOverride={notes}
      selectedNoteIdOverride={selectedNoteId}
      updateNoteOverride={updateNote}
      loadNotesOverride={async () => selectedNoteId !== null && loadNote(selectedNoteId)}
      positionPersistKey="zezar.aiCommandCenter.standalone.position"
    />
  );
}
