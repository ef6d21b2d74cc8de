/*
 * Decides whether the editor header is shown, with a separate answer for a plain window, the
 * minibar and full screen. The surrounding is derived at each render and picks the entry of the
 * state that counts. The returned setter and the Ctrl or Cmd plus period shortcut both change just
 * that entry.
 */
import { type RefObject, useContext, useEffect, useState } from 'react';
import { StandaloneContext } from '../../store/standaloneContext';
import { useError } from '../../ui/notify/useError';
import { useFullScreenElement } from '../../utils/dom/useFullScreenElement';

/** Where there is little room the header waits until it is asked for. Each surrounding starts as it does here. */
const SHOWN_AT_FIRST = { window: true, minibar: false, fullScreen: false };

/** Whether the header stands above the text, for the surrounding in which the editor is now. */
export function useHeaderVisibility(editor: RefObject<HTMLElement | null>) {
  const isMinibar = useContext(StandaloneContext)?.minibarMode ?? false;
  const { isFullScreen, toggleFullScreen } = useFullScreen(editor);
  const [shown, setShown] = useState(SHOWN_AT_FIRST);

  // Full screen is asked first, so a minibar window that fills the screen counts as 'fullScreen'.
  const surrounding = isFullScreen ? 'fullScreen' : isMinibar ? 'minibar' : 'window';
  const [last, setLast] = useState(surrounding);
  // State is set during render, so React renders again before anything is painted with the old
  // values. Storing the new surrounding in last ends the loop. A header hidden in the window stays
  // hidden after a trip through full screen, while the other two start hidden at each change.
  if (last !== surrounding) {
    setLast(surrounding);
    setShown({ ...SHOWN_AT_FIRST, window: shown.window });
  }

  const isShown = shown[surrounding];
  const setIsShown = (next: boolean) => setShown({ ...shown, [surrounding]: next });

  // The listener closes over surrounding and is bound again when that changes. The updater form
  // reads the latest state, so quick presses each flip the value.
  useEffect(() => {
    const toggle = (event: KeyboardEvent) => {
      const isToggle =
        event.key === '.' && (event.ctrlKey || event.metaKey) && !event.shiftKey && !event.altKey;
      if (!isToggle) return;
      event.preventDefault();
      setShown((before) => ({ ...before, [surrounding]: !before[surrounding] }));
    };
    window.addEventListener('keydown', toggle);
    return () => window.removeEventListener('keydown', toggle);
  }, [surrounding]);

  return { isShown, setIsShown, isFullScreen, toggleFullScreen };
}

function useFullScreen(editor: RefObject<HTMLElement | null>) {
  const element = useFullScreenElement();
  // Without the null test, no full screen element and an editor that isn't mounted would count as
  // equal.
  const isFullScreen = element !== null && element === editor.current;
  const { showError } = useError();

  // If another element fills the screen, it is left first and the editor then takes its place. If
  // the editor fills it, isFullScreen still holds the value from the render, so the second step is
  // skipped.
  const toggleFullScreen = async () => {
    try {
      if (document.fullscreenElement) await document.exitFullscreen();
      if (!isFullScreen) await editor.current?.requestFullscreen();
    } catch (error) {
      console.error('切换全屏失败:', error);
      showError(error, '切换全屏失败');
    }
  };
  return { isFullScreen, toggleFullScreen };
}
