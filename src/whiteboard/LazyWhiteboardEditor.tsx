/*
 * Puts off loading the editor's code until its first render, and shows the host's fallback, or an
 * empty area, meanwhile.
 */
import Box from '@mui/material/Box';
import { lazy, type ReactNode, Suspense } from 'react';
import { loadDrawingComponent } from '../utils/whiteboards/drawingComponent';
import type { WhiteboardEditorProps } from './WhiteboardEditor';

const WhiteboardEditor = lazy(async () => {
  // Both loads start together. The editor itself suspends on the drawing component, so asking for
  // that only after its module had arrived would add up the waits.
  const [editor] = await Promise.all([import('./WhiteboardEditor'), loadDrawingComponent()]);
  return { default: editor.WhiteboardEditor };
});

const EMPTY_AREA = <Box sx={{ flex: 1, height: '100%', backgroundColor: 'background.paper' }} />;

/** The editor for its hosts: none of it loads before the first whiteboard is shown. */
export function LazyWhiteboardEditor({
  fallback = EMPTY_AREA,
  ...props
}: WhiteboardEditorProps & { readonly fallback?: ReactNode }) {
  return (
    <Suspense fallback={fallback}>
      <WhiteboardEditor {...props} />
    </Suspense>
  );
}
