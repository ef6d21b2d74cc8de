/*
 * Ties one `WhiteboardEditing` to the life of a component: made once, told to show and follow the
 * note of the current id, and closed at unmount. Its store feeds the returned state, and as soon
 * as that has an `api`, the tool, view and style are set through it.
 */
import { useContext, useEffect, useLayoutEffect, useState } from 'react';
import { useStore as useEditingState } from 'zustand';
import { mainNoteWindow, singleNoteWindow } from '../../store/saving/NoteWindow';
import { StandaloneContext } from '../../store/standaloneContext';
import { useStore } from '../../store/useStore';
import { styleValues } from '../../utils/whiteboards/normalizeSceneElements';
import { keepAllInView } from '../scene/wholeView';
import { answerAiRequests } from './applyAiCanvas';
import { followNote } from './followNote';
import { WhiteboardEditing } from './WhiteboardEditing';

/** What holds the whiteboard of one editor, and what it shows now. */
export function useWhiteboardEditing(noteId: number, viewOnly: boolean) {
  const notes = useContext(StandaloneContext) ? singleNoteWindow : mainNoteWindow;
  // The first render decides on `notes` for good, while the style is asked for at each use and so
  // is always the current one.
  const [editing] = useState(() => new WhiteboardEditing(notes, () => useStore.getState().whiteboardStyle));
  const state = useEditingState(editing.store);
  const style = useStore((settings) => settings.whiteboardStyle);
  const { api } = state;

  // Stands before the effect that shows the note: effects run in their order here, so the editor
  // knows its mode when loading starts.
  useLayoutEffect(() => {
    editing.isViewOnly = viewOnly;
  }, [editing, viewOnly]);
  useLayoutEffect(() => () => editing.close(), [editing]);
  useLayoutEffect(() => {
    void editing.show(noteId);
    return followNote(editing, noteId);
  }, [editing, noteId]);
  useEffect(() => answerAiRequests(editing), [editing]);

  useEffect(() => {
    if (!api) return;
    // Not by `setActiveTool`, which takes the focus from wherever the user is typing.
    const { activeTool } = api.getAppState();
    api.updateScene({
      appState: { activeTool: { ...activeTool, type: viewOnly ? 'hand' : 'selection', customType: null } },
    });
  }, [api, viewOnly]);
  // Before the board is seen.
  useLayoutEffect(() => (api && viewOnly ? keepAllInView(api) : undefined), [api, viewOnly]);
  useEffect(() => {
    if (!viewOnly) api?.updateScene({ appState: styleValues(style) });
  }, [api, viewOnly, style]);

  return { editing, ...state };
}
