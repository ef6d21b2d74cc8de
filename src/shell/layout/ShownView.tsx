import { createContext, type ReactNode, use } from 'react';
import { useStore } from '../../store/useStore';
import { useOnceReady } from '../../utils/hooks/useOnceReady';
import { prepareView } from '../views';
import { useWindowStore } from './useWindowStore';

const ShownViewContext = createContext<string | null>(null);

/** All that changes with the view changes together, and only once the new one can appear whole. */
export function ShownViewProvider({ children }: { readonly children: ReactNode }) {
  const currentView = useStore((state) => state.currentView);
  const shownView = useOnceReady(currentView, (view) =>
    // Until then the window stands empty, and nothing is gained by waiting.
    useWindowStore.getState().isReady ? prepareView(view) : undefined,
  );
  return <ShownViewContext value={shownView}>{children}</ShownViewContext>;
}

/** The view that stands in the window. For a moment after a choice it is still the former one. */
export function useShownView(): string {
  const currentView = useStore((state) => state.currentView);
  return use(ShownViewContext) ?? currentView;
}
