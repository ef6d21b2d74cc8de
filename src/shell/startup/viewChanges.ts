/*
 * Chooses the first view and does the work that goes with entering a view. A change in the main
 * store ends multi-selection, remembers the new view and reloads the notes or checks the graph
 * where needed. Changes among the plugin views repeat the graph check, as a plugin can come or go
 * while its view is open.
 */
import { useHomeStore } from '../../store/home';
import { usePluginViewStore } from '../../store/plugins/usePluginViewStore';
import { useStore } from '../../store/useStore';
import { debugLogger } from '../../utils/debugLogger';
import { joinEndings } from '../../utils/joinEndings';
import { leaveMultiSelect } from '../layout/batchActions';
import { openView } from '../views';

export function openStartupView(): void {
  const { startupView, lastView } = useHomeStore.getState();
  openView(startupView === 'last' ? lastView : startupView);
}

/** Does what belongs to a change of view, and to the first one. Answers how to end it. */
export function followViews(): () => void {
  // A subscription reports only later changes, so the view that is already open is entered by
  // hand.
  enterView(useStore.getState().currentView);
  const endViews = useStore.subscribe(({ currentView }, before) => {
    // The store calls this for changes of any field; without the comparison, each of them would
    // end a multi-selection.
    if (currentView === before.currentView) return;
    leaveMultiSelect();
    enterView(currentView);
  });
  return joinEndings(endViews, usePluginViewStore.subscribe(leaveMissingGraph));
}

function enterView(view: string): void {
  useHomeStore.getState().setLastView(view);
  if (view === 'notes') loadNotes();
  if (view === 'graph') leaveMissingGraph();
}

function loadNotes(): void {
  debugLogger.log('[App] 切换到笔记视图，重新加载笔记列表');
  // Inside this function the name loadNotes means the store's action, so the call below does not
  // recurse.
  const { loadNotes, loadTrash } = useStore.getState();
  void loadNotes();
  void loadTrash();
}

/** The graph comes with a plugin, and goes with it. */
function leaveMissingGraph(): void {
  const { currentView, setCurrentView } = useStore.getState();
  const { initialized, views } = usePluginViewStore.getState();
  // Until the plugins are initialized, a missing graph proves nothing, and leaving would throw the
  // user out of a graph that is still to come.
  if (currentView !== 'graph' || !initialized) return;
  if (![...views.values()].some(({ navId }) => navId === 'graph')) setCurrentView('notes');
}
