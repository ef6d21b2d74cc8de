/*
 * Brings up the main window in two steps: it opens a view and starts the loading, then hooks up
 * what follows views, tray, core events, plugins and keys. The loads are not awaited, so the
 * function returns while settings, notes and AI conversations still arrive. The ending it returns
 * covers the followers, not loads already under way.
 */
import { followPlugins } from '../../plugins/host/followPlugins';
import { rereadOnFocus } from '../../store/main/notes/rereadOnFocus';
import { followAiSessions } from '../../store/useAiSessionSync';
import { useStore } from '../../store/useStore';
import { joinEndings } from '../../utils/joinEndings';
import { onNewDay } from '../../utils/time/onNewDay';
import { closeOverlayAfterChoice } from '../layout/sidebarState';
import { showTodayInCalendar } from '../layout/useWindowStore';
import { followMenuCommands } from './commands';
import { followCoreEvents } from './coreEvents';
import { publishPageGlobals } from './pageGlobals';
import { hearPanelKeys } from './panelKeys';
import { PANELS } from './panels';
import { followPluginUpdates } from './pluginUpdates';
import { startWithSettings } from './startWithSettings';
import { followTrayAndKeys } from './trayAndKeys';
import { followViews, openStartupView } from './viewChanges';

/** Loads what the window shows, and lets it hear what the core and other windows do. Answers how to end that. */
export function startMainWindow(): () => void {
  // Has to run before followViews, which overwrites the remembered lastView with the current view
  // as soon as it is called.
  openStartupView();
  const { loadAiConversations, loadNotes } = useStore.getState();
  void startWithSettings();
  // If loading the notes rejects, settleTodoWay does not run.
  void loadNotes().then(settleTodoWay);
  void loadAiConversations();

  return joinEndings(
    followViews(),
    closeOverlayAfterChoice(),
    followTrayAndKeys(),
    followCoreEvents(),
    onNewDay(showTodayInCalendar),
    rereadOnFocus(loadNotes),
    followAiSessions(),
    followMenuCommands(),
    followPlugins(),
    followPluginUpdates(),
    hearPanelKeys(PANELS),
    publishPageGlobals(),
  );
}

/** After the notes, for which the user waits. */
async function settleTodoWay(): Promise<void> {
  const { returnAfterStart } = await import('../../settings/cloud/overview/toggleSyncRow');
  await returnAfterStart();
}
