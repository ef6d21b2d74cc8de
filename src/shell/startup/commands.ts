import type { MenuCommand, PlainCommand } from '../../../common/types/system/menuCommand';
import { findBridge } from '../../api/bridge';
import { useStore } from '../../store/useStore';
import { afterDialogs } from '../../ui/notify/closeOrAsk';
import { toggleSidebar } from '../layout/sidebarState';
import { jotNote } from '../toolbar/jotNote';
import { openView } from '../views';
import { createAndShowNote, createAndShowWhiteboard, showSelectedNote } from './openNotes';
import { startTodo } from './openTodos';
import { openPalette, togglePanel } from './panels';

/** What the main window does at each command, whether a key, the tray, the menu or the palette gives it. */
export const COMMAND_ACTIONS: Readonly<Record<PlainCommand, () => unknown>> = {
  'new-note': createAndShowNote,
  'new-whiteboard': () => createAndShowWhiteboard(),
  'new-todo': startTodo,
  'quick-input': jotNote,
  'open-settings': () => afterDialogs(() => openView('settings')),
  'open-file': openExternalFiles,
  'check-updates': () => useStore.getState().checkForUpdates({ silent: false }),
  'command-palette': openPalette,
  'ai-panel': () => togglePanel('aiCommandCenter'),
  'note-navigator': () => togglePanel('noteNavigator'),
  'toggle-sidebar': toggleSidebar,
};

/** Carries out what the application menu and other windows ask of this one. Answers how to end it. */
export function followMenuCommands(): () => void {
  const hear = (command: MenuCommand) => {
    carryOut(command).catch((error) => console.error('[App] 菜单命令执行失败:', command.command, error));
  };
  return findBridge()?.appMenu?.onCommand?.(hear) ?? (() => {});
}

async function carryOut({ command, payload }: MenuCommand): Promise<unknown> {
  if (command === 'view') return afterDialogs(() => openView(payload));
  if (command === 'open-note') return afterDialogs(() => openNote(payload));
  // From the menu, a quick note opens in this window.
  return COMMAND_ACTIONS[command === 'quick-input' ? 'new-note' : command]();
}

/** The note may be so new that this window doesn't know it. */
async function openNote(id: number): Promise<void> {
  const { loadNotes, setSelectedNoteId } = useStore.getState();
  await loadNotes();
  setSelectedNoteId(id);
  showSelectedNote();
}

/** The core asks for the files and opens a window for each. Answers their paths. */
async function openExternalFiles(): Promise<readonly string[]> {
  try {
    const answer = await findBridge()?.externalFiles?.showOpenDialog();
    return (answer?.success && answer.data) || [];
  } catch (error) {
    console.error('打开文件失败:', error);
    return [];
  }
}
