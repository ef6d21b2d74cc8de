/*
 * Keeps two separate answers to whether the header shows, one for the window and one for full
 * screen, and picks between them by the state that the browser reports. The key Ctrl or Cmd with a
 * full stop flips whichever applies.
 */
import { type RefObject, useCallback, useEffect, useState } from 'react';
import { useError } from '../ui/notify/useError';

/** In full screen the header is hidden until it is asked for, in the window until it is put away. */
export function useHeaderVisibility(editor: RefObject<HTMLElement | null>) {
  const [isCollapsed, setIsCollapsed] = useState(false);
  const [isShownInFullScreen, setIsShownInFullScreen] = useState(false);
  const [isFullScreen, setIsFullScreen] = useState(false);
  const { showError } = useError();

  useEffect(() => {
    const follow = () => {
      // Without the check for null, a missing editor would equal a missing full-screen element and
      // count as full screen.
      setIsFullScreen(document.fullscreenElement !== null && document.fullscreenElement === editor.current);
      // Each change of full screen starts with a hidden header, while isCollapsed survives for the
      // return to the window.
      setIsShownInFullScreen(false);
    };
    document.addEventListener('fullscreenchange', follow);
    return () => document.removeEventListener('fullscreenchange', follow);
  }, [editor]);

  const isShown = isFullScreen ? isShownInFullScreen : !isCollapsed;
  const setIsShown = useCallback(
    (shown: boolean) => (isFullScreen ? setIsShownInFullScreen(shown) : setIsCollapsed(!shown)),
    [isFullScreen],
  );

  useEffect(() => {
    const toggle = (event: KeyboardEvent) => {
      const isToggle =
        event.key === '.' && (event.ctrlKey || event.metaKey) && !event.shiftKey && !event.altKey;
      if (!isToggle) return;
      event.preventDefault();
      setIsShown(!isShown);
    };
    window.addEventListener('keydown', toggle);
    return () => window.removeEventListener('keydown', toggle);
  }, [isShown, setIsShown]);

  const toggleFullScreen = async () => {
    try {
      if (document.fullscreenElement) await document.exitFullscreen();
      // isFullScreen is still the value from before the exit. If another element filled the
      // screen, the editor now takes its place; if it was the editor, it stays in the window.
      if (!isFullScreen) await editor.current?.requestFullscreen();
    } catch (error) {
      console.error('切换全屏失败:', error);
      showError(error, '切换全屏失败');
    }
  };
  return { isShown, setIsShown, isFullScreen, toggleFullScreen };
}
