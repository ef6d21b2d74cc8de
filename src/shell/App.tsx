/*
 * Builds the page of the main window: it takes the look from the store, applies the editor's
 * styles and the background, and runs the startup once. The window and the notices sit inside the
 * theme and the error provider, so both reach them. Only the window itself is inside the drag
 * animation provider.
 */
import { useLayoutEffect } from 'react';
import { useStore } from '../store/useStore';
import { PageTheme } from '../theme/PageTheme';
import { useColorMode } from '../theme/useColorMode';
import { useEditorPrefsCss } from '../theme/useEditorPrefsCss';
import { DragAnimationProvider } from '../ui/dragAndDrop/DragAnimationProvider';
import { DatabaseWait } from '../ui/notify/DatabaseWait';
import { ErrorProvider } from '../ui/notify/ErrorProvider';
import { LongWorkNotices } from '../ui/notify/LongWorkNotices';
import { QuitWait } from '../ui/notify/QuitWait';
import { useBackgroundPattern } from './decor/useBackgroundPattern';
import { MainWindow } from './layout/MainWindow';
import { startMainWindow } from './startup/startMainWindow';
import { useDocumentTitle } from './useDocumentTitle';
import { useViewTitle } from './useViewTitle';

/** The page of the main window. */
export function App() {
  const mode = useColorMode();
  const primaryColor = useStore((state) => state.primaryColor);
  // A custom pattern without a path counts as no wallpaper. The result is a boolean, so going from
  // one wallpaper to another does not by itself redraw the page through this selector.
  const onWallpaper = useStore((state) => state.backgroundPattern === 'custom' && state.wallpaperPath !== '');
  useEditorPrefsCss();
  useBackgroundPattern(mode);
  // Before the first picture, which then shows the right view.
  useLayoutEffect(startMainWindow, []);

  return (
    <PageTheme mode={mode} primaryColor={primaryColor} onWallpaper={onWallpaper}>
      <ErrorProvider>
        <DocumentTitle />
        <DragAnimationProvider>
          <MainWindow />
        </DragAnimationProvider>
        <DatabaseWait />
        <LongWorkNotices />
        <QuitWait />
      </ErrorProvider>
    </PageTheme>
  );
}

/** On its own, so that a change of view draws no more than it must. */
function DocumentTitle() {
  useDocumentTitle(useViewTitle());
  return null;
}
