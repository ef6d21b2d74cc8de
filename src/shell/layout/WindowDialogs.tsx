/*
 * Draws the dialogs and floating panels of the whole window, grouped in PieceBoundary elements
 * beside each other. Whether one is open is read from useWindowStore, useStore or
 * useConflictStore, and its callbacks write back to these stores or call the functions in
 * windowTodos, batchActions and syncConflicts, so a dialog closes because the state behind it
 * changed. Some parts stay mounted after closing, so what they showed can outlast the state that
 * opened them.
 */
import { Suspense, useState } from 'react';
import { LazyAiCommandCenter } from '../../ai/commandCenter/LazyAiCommandCenter';
import { LazyNoteNavigator } from '../../editor/navigator/LazyNoteNavigator';
import { PluginNotificationListener } from '../../plugins/host/PluginNotificationListener';
import { PluginWindowHost } from '../../plugins/window/PluginWindowHost';
import { useAllNotes } from '../../store/useAllNotes';
import { useStore } from '../../store/useStore';
import { LazyTodoEditDialog } from '../../todos/dialogs/LazyTodoEditDialog';
import { TodoDialogHost } from '../../todos/dialogs/TodoDialogHost';
import { withEditor } from '../../todos/form/LazyDescriptionEditor';
import { LatePanel } from '../../ui/latePanel/LatePanel';
import { PieceBoundary } from '../../ui/PieceBoundary';
import { lazily } from '../../utils/lazily';
import { findNoteById } from '../../utils/notes/noteLookup';
import { showsNotes } from '../../utils/pageLocation';
import { isWhiteboardNote } from '../../utils/whiteboards/whiteboardContent';
import { WidgetProbeHost } from '../../widgets/probe/WidgetProbeHost';
import { LazyChristmasSnow } from '../decor/LazyChristmasSnow';
import { OnboardingTour } from '../tour/OnboardingTour';
import { setTags } from './batchActions';
import { answerConflict, useConflictStore } from './syncConflicts';
import { useFullScreenEditor } from './useFullScreenEditor';
import { findLeftDraft, findOpenDraft, useWindowStore } from './useWindowStore';
import {
  announceTodoChange,
  changeTodoDraft,
  closeTodo,
  continueTodo,
  createTodoFromDraft,
  dropTodoDraft,
  leaveTodoCreation,
} from './windowTodos';

/**
 * The import stands inside a function, so its module isn't requested before lazily calls that
 * function. This holds for the other dialogs below as well.
 */
const BatchTagDialog = lazily(() => import('../multiSelect/BatchTagDialog'), 'BatchTagDialog');
const ConflictResolutionDialog = lazily(
  () => import('../../settings/conflict/ConflictResolutionDialog'),
  'ConflictResolutionDialog',
);
/**
 * When the function runs, the import has already begun, and withEditor receives its promise and
 * not the finished module.
 */
const CreateTodoDialog = lazily(
  () => withEditor(import('../../todos/dialogs/CreateTodoDialog')),
  'CreateTodoDialog',
);
const CommandPalette = lazily(() => import('../palette/CommandPalette'), 'CommandPalette');

/** The dialogs and floating panels that belong to the window and not to one of its views. */
export function WindowDialogs() {
  const isChristmas = useStore((state) => state.christmasMode);
  const isReady = useWindowStore((state) => state.isReady);
  return (
    <>
      <PieceBoundary>
        <TodoDialogs />
      </PieceBoundary>
      <PieceBoundary>
        <TagDialog />
      </PieceBoundary>
      <PieceBoundary>
        <ConflictDialog />
      </PieceBoundary>
      <PieceBoundary>
        <Panels />
      </PieceBoundary>
      <PieceBoundary>
        <Palette />
      </PieceBoundary>
      <PieceBoundary>
        <PluginWindowHost />
      </PieceBoundary>
      <PieceBoundary>{isChristmas && <LazyChristmasSnow />}</PieceBoundary>
      {/* These must hear the first request, and load what they show late themselves. */}
      <PieceBoundary>
        <PluginNotificationListener />
        <WidgetProbeHost />
        <OnboardingTour ready={isReady} />
        <TodoDialogHost />
      </PieceBoundary>
    </>
  );
}

/**
 * Draws two dialogs that don't depend on each other: one follows editedTodo, the other the open
 * draft, and both can be there at once. Changes go out through functions of windowTodos, and what
 * they write to useWindowStore comes back through the three selectors.
 */
function TodoDialogs() {
  const editedTodo = useWindowStore((state) => state.editedTodo);
  const draft = useWindowStore(findOpenDraft);
  // With draft A open and a filled draft B left behind, draft is A and leftDraft is B. If B is
  // still being stored, its id is in wantedDraftIds and nothing is offered.
  const leftDraft = useWindowStore(findLeftDraft);
  return (
    <>
      {/* While it loads, the other dialog stays, and where the user is in it. */}
      <Suspense>
        {editedTodo && (
          <LazyTodoEditDialog open todo={editedTodo} onClose={closeTodo} onUpdated={announceTodoChange} />
        )}
      </Suspense>
      <LatePanel isOpen={draft !== undefined} onClose={leaveTodoCreation}>
        <CreateTodoDialog
          draft={draft ?? null}
          leftDraft={leftDraft}
          onChange={changeTodoDraft}
          onSubmit={createTodoFromDraft}
          onDrop={dropTodoDraft}
          onLeave={leaveTodoCreation}
          onContinue={continueTodo}
        />
      </LatePanel>
    </>
  );
}

/**
 * The store's taggedNoteIds decide whether the dialog is open, and the local shownIds decide what
 * it shows.
 */
function TagDialog() {
  const noteIds = useWindowStore((state) => state.taggedNoteIds);
  const getAllTags = useStore((state) => state.getAllTags);
  // Choosing notes 4 and 9 opens the dialog and copies the list here. Closing empties
  // taggedNoteIds, so isOpen becomes false while shownIds keeps 4 and 9. The copy is made during
  // rendering, which React repeats at once. The comparison by reference ends that after one round,
  // so the store must not hand out a new array on each read.
  const [shownIds, setShownIds] = useState(noteIds);
  const isOpen = noteIds.length > 0;
  // While the dialog fades out, it goes on showing what it was about.
  if (isOpen && noteIds !== shownIds) setShownIds(noteIds);
  // Before the first choice there is nothing to show, so the lazy dialog isn't even drawn.
  if (shownIds.length === 0) return null;
  return (
    <BatchTagDialog
      open={isOpen}
      noteIds={shownIds}
      getAllTags={getAllTags}
      onClose={() => useWindowStore.setState({ taggedNoteIds: [] })}
      onConfirm={setTags}
    />
  );
}

/** Loaded for the first question. From then on it stays, with the view that the user chose in it. */
function ConflictDialog() {
  // Takes the first conflict of the list, or undefined when it is empty. New ones are appended, so
  // once answerConflict removes the first, the one that has waited longest moves up.
  const [conflict] = useConflictStore((state) => state.conflicts);
  // Goes from false to true once and is never set back, which keeps the dialog mounted between two
  // questions.
  const [wasAsked, setAsked] = useState(false);
  if (conflict && !wasAsked) setAsked(true);
  if (!wasAsked) return null;
  // The dialog stays mounted without a conflict, so both callbacks check for one before they
  // answer.
  return (
    <ConflictResolutionDialog
      open={conflict !== undefined}
      conflict={conflict ?? null}
      onResolve={(side) => conflict && answerConflict(conflict, side)}
      onCancel={() => conflict && answerConflict(conflict, 'cancel')}
    />
  );
}

/**
 * The panel and the palette inside it get the same flag and the same close function, so both ways
 * of closing end in the same state.
 */
function Palette() {
  const isOpen = useWindowStore((state) => state.isPaletteOpen);
  const close = () => useWindowStore.setState({ isPaletteOpen: false });
  return (
    <LatePanel isOpen={isOpen} onClose={close}>
      <CommandPalette open={isOpen} onClose={close} />
    </LatePanel>
  );
}

function Panels() {
  // Read once and handed to both panels. A browser draws a full screen element above the rest of
  // the page, so a panel outside it would be hidden.
  const portalContainer = useFullScreenEditor();
  // This flag decides whether the assistant is drawn at all, the next one whether it is open.
  // While it is disabled, an open flag that is still true has no effect.
  const isAssistantEnabled = useStore((state) => state.aiCommandCenterEnabled);
  const isAssistantOpen = useStore((state) => state.aiCommandCenterOpen);
  const setAssistantOpen = useStore((state) => state.setAiCommandCenterOpen);
  return (
    <>
      {isAssistantEnabled && (
        <LazyAiCommandCenter
          open={isAssistantOpen}
          onClose={() => setAssistantOpen(false)}
          portalContainer={portalContainer}
          onTodoUpdated={announceTodoChange}
        />
      )}
      <Navigator portalContainer={portalContainer} />
    </>
  );
}

/**
 * Finds the selected note and gives the navigator its text, looking in the listed notes first and
 * in all notes only when needed.
 */
function Navigator({ portalContainer }: { readonly portalContainer: Element | null }) {
  const isOpen = useStore((state) => state.noteNavigatorOpen);
  const setOpen = useStore((state) => state.setNoteNavigatorOpen);
  const noteId = useStore((state) => state.selectedNoteId);
  const isVisible = useStore(showsNotes);
  const listed = useStore(({ notes }) => findNoteById(notes, noteId));
  // A search may have left the note out of the list.
  const allNotes = useAllNotes(isOpen && noteId !== null && !listed);
  // With note 7 selected and a search that leaves only 2 and 5, listed is undefined and the note
  // comes from allNotes. These are asked for only while the navigator is open and a selected note
  // isn't listed.
  const note = listed ?? findNoteById(allNotes, noteId);
  // A whiteboard gives an empty text, just as a note that wasn't found does. The navigator still
  // receives the id.
  const content = note && !isWhiteboardNote(note) ? note.content : '';
  return (
    <LazyNoteNavigator
      // Away from its note it has nowhere to lead.
      open={isOpen && isVisible}
      onClose={() => setOpen(false)}
      portalContainer={portalContainer}
      noteId={noteId}
      noteContent={content}
      positionPersistKey="zezar.noteNavigator.position"
    />
  );
}
