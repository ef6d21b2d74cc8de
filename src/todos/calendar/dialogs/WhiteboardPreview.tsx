import type { ExcalidrawImperativeAPI } from '@excalidraw/excalidraw/types';
import Box from '@mui/material/Box';
import { useTheme } from '@mui/material/styles';
import { Suspense, use, useMemo } from 'react';
import {
  type Drawing,
  forComponent,
  loadDrawingComponent,
} from '../../../utils/whiteboards/drawingComponent';
import { loadPreviewDrawing } from '../../../whiteboard/scene/loadPreviewDrawing';

/** A whiteboard that can be moved and zoomed, but not changed. */
export function WhiteboardPreview({ content }: { readonly content: string }) {
  const drawing = useMemo(() => loadPreviewDrawing(content), [content]);
  return (
    <Box sx={frameSx} onContextMenuCapture={(event) => event.stopPropagation()}>
      <Suspense fallback="加载中...">
        <Board key={content} drawing={drawing} />
      </Suspense>
    </Box>
  );
}

function Board({ drawing }: { readonly drawing: Promise<Drawing> }) {
  const { palette } = useTheme();
  const { Excalidraw } = use(loadDrawingComponent());
  return (
    <Excalidraw
      viewModeEnabled
      zenModeEnabled={false}
      gridModeEnabled={false}
      theme={palette.mode}
      initialData={forComponent(use(drawing))}
      excalidrawAPI={showAllOnce}
    />
  );
}

/** The stored view was chosen in a larger window. The first change that is told is the arrival of the scene. */
function showAllOnce(board: ExcalidrawImperativeAPI): void {
  const stop = board.onChange(() => {
    stop();
    board.scrollToContent(undefined, { fitToContent: true, viewportZoomFactor: 0.9 });
  });
}

const frameSx = {
  display: 'grid',
  gridTemplate: '100% / 100%',
  placeItems: 'center',
  height: '100%',
  // Also clips its layers of fixed position, which would make the dialog scroll.
  contain: 'paint',
  border: 1,
  borderColor: 'divider',
  borderRadius: '12px',
  color: 'text.secondary',
  // Its menus belong to the editor.
  '&& :is(.layer-ui__wrapper, .App-bottom-bar, .App-top-bar)': { display: 'none' },
} as const;
