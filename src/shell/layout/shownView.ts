import { createContext, use } from 'react';
import { useStore } from '../../store/useStore';

export interface ShownView {
  readonly view: string;
  readonly isTrashOpen: boolean;
}

export const ShownViewContext = createContext<ShownView | null>(null);

/** The view that stands in the window. For a moment after a choice it is still the former one. */
export function useShownView(): string {
  const currentView = useStore((state) => state.currentView);
  return use(ShownViewContext)?.view ?? currentView;
}

/** Whether the trash stands in the place of the notes. */
export function useTrashShown(): boolean {
  const isOpen = useStore((state) => state.noteTrashOpen);
  return use(ShownViewContext)?.isTrashOpen ?? isOpen;
}
