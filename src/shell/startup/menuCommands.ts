/*
 * Takes the commands that the application menu and other windows send through the bridge and leads
 * them, in one switch, to what this window does for them. Commands that change the view wait in
 * afterDialogs, so that a dialog isn't lost under them. Whatever fails on the way ends in the log
 * of the one hearer.
 */
import type { MenuCommand } from '../../../common/types/system/menuCommand';
import { findBridge } from '../../api/bridge';
import { useStore } from '../../store/useStore';
import { afterDialogs } from '../../ui/notify/closeOrAsk';
import { toggleSidebar } from '../layout/sidebarState';
import { openView } from '../views';
import { createAndShowNote, createAndShowWhiteboard, showSelectedNote } from './openNotes';
import { startTodo } from './openTodos';
import { openPalette, togglePanel } from './panels';

/** Carries out what the application menu and other windows ask of this one. Answers how to end it. */
export function followMenuCommands(): () => void {
  const hear = (command: MenuCommand) => {
    carryOut(command).catch((error) => console.error('[App] 菜单命令执行失败:', command.command, error));
  };
  return findBridge()?.appMenu?.onCommand?.(hear) ?? (() => {});
}

/**
 * Being async, it turns even an error thrown at once into a rejection, which the catch in the
 * hearer needs.
 */
async function carryOut(menuCommand: MenuCommand): Promise<unknown> {
  switch (menuCommand.command) {
    case 'new-note':
    case 'quick-input':
      return createAndShowNote();
    case 'new-whiteboard':
      return createAndShowWhiteboard();
    case 'new-todo':
      return startTodo();
    case 'open-settings':
      return afterDialogs(() => openView('settings'));
    case 'open-file':
      return findBridge()?.externalFiles?.showOpenDialog();
    case 'open-note':
      return afterDialogs(() => openNote(menuCommand.payload));
    case 'check-updates':
      return useStore.getState().checkForUpdates({ silent: false });
    case 'view':
      // Without a payload the && stops here, and the view stays as it is.
      return afterDialogs(() => menuCommand.payload && openView(menuCommand.payload));
    case 'command-palette':
      return openPalette();
    case 'ai-panel':
      return togglePanel('aiCommandCenter');
    case 'note-navigator':
      return togglePanel('noteNavigator');
    case 'toggle-sidebar':
      return toggleSidebar();
  }
}

/** The note may be so new that this window doesn't know it. */
async function openNote(id: number | undefined): Promise<void> {
  const { loadNotes, setSelectedNoteId } = useStore.getState();
  // Loading comes first, so that the list holds the note by the time it is selected.
  await loadNotes();
  // Without an id the former selection stays, and the notes are shown with it.
  if (id) setSelectedNoteId(id);
  showSelectedNote();
}
