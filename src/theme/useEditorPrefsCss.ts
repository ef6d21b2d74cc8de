import { useLayoutEffect } from 'react';
import { EDITOR_FONT_SIZES, EDITOR_READABLE_WIDTH, usePrefsStore } from '../store/usePrefsStore';

/**
 * Hands the preferred text size and width to both note editors. The root of every page runs it once; the store hears
 * by itself of changes in other windows.
 */
export function useEditorPrefsCss(): void {
  const fontSize = usePrefsStore(({ editorFontSize }) =>
    Object.hasOwn(EDITOR_FONT_SIZES, editorFontSize) ? editorFontSize : 'standard',
  );
  const isReadable = usePrefsStore(({ editorWidth }) => editorWidth === 'readable');

  useLayoutEffect(() => {
    const { style } = document.documentElement;
    style.setProperty('--zezar-editor-font-size', EDITOR_FONT_SIZES[fontSize]);
    style.setProperty('--zezar-editor-max-width', isReadable ? EDITOR_READABLE_WIDTH : 'none');
  }, [fontSize, isReadable]);
}
