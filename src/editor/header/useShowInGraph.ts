import { usePluginViewByNav } from '../../store/plugins/usePluginViewStore';
import { useStore } from '../../store/useStore';

/** Answers how to show the note in the graph, if a plugin offers one. */
export function useShowInGraph(noteId: number | null): (() => void) | undefined {
  const graph = usePluginViewByNav('graph');
  if (!graph || noteId === null) return undefined;
  return () => {
    useStore.setState({ graphFocusRequest: { noteId, at: Date.now() } });
    useStore.getState().setCurrentView('graph');
  };
}
