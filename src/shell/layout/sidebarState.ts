import { useSyncExternalStore } from 'react';
import { useStore } from '../../store/useStore';
import { joinEndings } from '../../utils/joinEndings';
import { useWindowStore } from './useWindowStore';

/** Below the kit's medium breakpoint the sidebar floats over the content. */
const NARROW = '(max-width: 899.95px)';

export function useNarrowWindow(): boolean {
  return useSyncExternalStore(followWidth, isNarrow);
}

export function useSidebarShown(): boolean {
  const isNarrowNow = useNarrowWindow();
  return useWindowStore(({ isSidebarOverlaid, isSidebarDocked }) =>
    isNarrowNow ? isSidebarOverlaid : isSidebarDocked,
  );
}

export function toggleSidebar(): void {
  useWindowStore.setState(({ isSidebarOverlaid, isSidebarDocked }) =>
    isNarrow() ? { isSidebarOverlaid: !isSidebarOverlaid } : { isSidebarDocked: !isSidebarDocked },
  );
}

/** A docked sidebar that was open comes back when a narrow window widens. */
export function collapseSidebar(): void {
  closeOverlay();
  if (!isNarrow()) useWindowStore.setState({ isSidebarDocked: false });
}

/** The trash has its list in the sidebar. */
export function toggleTrash(): void {
  const { noteTrashOpen, setNoteTrashOpen, loadTrash } = useStore.getState();
  setNoteTrashOpen(!noteTrashOpen);
  if (noteTrashOpen) return;
  useWindowStore.setState({ isSidebarDocked: true, isSidebarOverlaid: isNarrow() });
  void loadTrash();
}

const CHOICES = ['currentView', 'selectedNoteId', 'settingsTabValue', 'aiActiveConvId'] as const;

/** Whoever has chosen something in the floating sidebar wants to see it. Answers how to end that. */
export function closeOverlayAfterChoice(): () => void {
  return joinEndings(
    useStore.subscribe((state, before) => {
      if (CHOICES.some((name) => state[name] !== before[name])) closeOverlay();
    }),
    followWidth(closeOverlay),
  );
}

function closeOverlay(): void {
  useWindowStore.setState({ isSidebarOverlaid: false });
}

function isNarrow(): boolean {
  return matchMedia(NARROW).matches;
}

function followWidth(hear: () => void): () => void {
  const narrowWindow = matchMedia(NARROW);
  narrowWindow.addEventListener('change', hear);
  return () => narrowWindow.removeEventListener('change', hear);
}
