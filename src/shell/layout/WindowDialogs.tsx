import { useState } from 'react';
import { useStore } from '../../store/useStore';
import { lazily } from '../lazily';
import { slots } from '../slots';
import { setTags } from './batchActions';
import { PieceBoundary } from './PieceBoundary';
import { answerConflict, useConflictStore } from './syncConflicts';
import { useFullScreenEditor } from './useFullScreenEditor';
import { useWindowStore } from './useWindowStore';
import {
  announceTodoChange,
  cancelTodoCreation,
  changeTodoForm,
  closeTodo,
  createTodoFromForm,
} from './windowTodos';

const BatchTagDialog = lazily(() => import('../multiSelect/BatchTagDialog'), 'BatchTagDialog');
const { ConflictResolutionDialog, CreateTodoDialog, TodoEditDialog } = slots;
const { AiCommandCenter, CommandPalette, NoteNavigator, OnboardingTour } = slots;
const { ChristmasSnow, PluginNotificationListener, TodoDialogHost, WidgetProbeHost } = slots;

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
        {PluginNotificationListener && <PluginNotificationListener />}
        {WidgetProbeHost && <WidgetProbeHost />}
        {ChristmasSnow && isChristmas && <ChristmasSnow />}
        {OnboardingTour && <OnboardingTour ready={isReady} />}
        {TodoDialogHost && <TodoDialogHost />}
      </PieceBoundary>
    </>
  );
}

function TodoDialogs() {
  const editedTodo = useWindowStore((state) => state.editedTodo);
  const todoForm = useWindowStore((state) => state.todoForm);
  return (
    <>
      {TodoEditDialog && editedTodo && (
        <TodoEditDialog open todo={editedTodo} onClose={closeTodo} onUpdated={announceTodoChange} />
      )}
      {CreateTodoDialog && todoForm && (
        <CreateTodoDialog
          todo={todoForm}
          onChange={changeTodoForm}
          onSubmit={createTodoFromForm}
          onCancel={cancelTodoCreation}
        />
      )}
    </>
  );
}

function TagDialog() {
  const noteIds = useWindowStore((state) => state.taggedNoteIds);
  const getAllTags = useStore((state) => state.getAllTags);
  const [shownIds, setShownIds] = useState(noteIds);
  const isOpen = noteIds.length > 0;
  // While the dialog fades out, it goes on showing what it was about.
  if (isOpen && noteIds !== shownIds) setShownIds(noteIds);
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

function ConflictDialog() {
  const [conflict] = useConflictStore((state) => state.conflicts);
  if (!ConflictResolutionDialog || !conflict) return null;
  return (
    <ConflictResolutionDialog
      key={conflict.conflictId}
      open
      conflict={conflict}
      onResolve={(side) => answerConflict(conflict, side)}
      onCancel={() => answerConflict(conflict, 'cancel')}
    />
  );
}

function Panels() {
  const isPaletteOpen = useWindowStore((state) => state.isPaletteOpen);
  const portalContainer = useFullScreenEditor();
  const isAssistantEnabled = useStore((state) => state.aiCommandCenterEnabled);
  const isAssistantOpen = useStore((state) => state.aiCommandCenterOpen);
  const setAssistantOpen = useStore((state) => state.setAiCommandCenterOpen);
  return (
    <>
      {CommandPalette && (
        <CommandPalette
          open={isPaletteOpen}
          onClose={() => useWindowStore.setState({ isPaletteOpen: false })}
        />
      )}
      {AiCommandCenter && isAssistantEnabled && (
        <AiCommandCenter
          open={isAssistantOpen}
          onClose={() => setAssistantOpen(false)}
          portalContainer={portalContainer}
          onTodoUpdated={announceTodoChange}
        />
      )}
      {NoteNavigator && <Navigator portalContainer={portalContainer} />}
    </>
  );
}

function Navigator({ portalContainer }: { readonly portalContainer: Element | null }) {
  const isOpen = useStore((state) => state.noteNavigatorOpen);
  const setOpen = useStore((state) => state.setNoteNavigatorOpen);
  const noteId = useStore((state) => state.selectedNoteId);
  const content = useStore(({ notes }) => notes.find(({ id }) => id === noteId)?.content ?? '');
  return (
    NoteNavigator && (
      <NoteNavigator
        open={isOpen}
        onClose={() => setOpen(false)}
        portalContainer={portalContainer}
        noteId={noteId}
        noteContent={content}
        positionPersistKey="zezar.noteNavigator.position"
      />
    )
  );
}
