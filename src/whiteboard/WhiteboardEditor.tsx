import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import GlobalStyles from '@mui/material/GlobalStyles';
import { useTheme } from '@mui/material/styles';
import { type KeyboardEvent, use, useEffect, useMemo, useState } from 'react';
import { isTyping } from '../utils/dom/isTyping';
import { leadKeysTo } from '../utils/dom/keepKeyboard';
import { loadDrawingComponent } from '../utils/whiteboards/drawingComponent';
import { DrawingSurface } from './DrawingSurface';
import { EditControls } from './EditControls';
import { useWhiteboardEditing } from './editing/useWhiteboardEditing';
import { PARTS } from './panels/componentParts';
import { leadDialogs } from './panels/leadDialogs';
import { closePalettes, leavePalette } from './panels/leavePalette';
import { letFocusGo } from './panels/letFocusGo';
import { FloatingFitButton } from './panels/PanelButtons';
import { reopenText } from './panels/reopenText';
import { takeKeyboard } from './panels/takeKeyboard';
import { whiteboardDialogOverrides, whiteboardThemeOverrides } from './panels/whiteboardThemeOverrides';
import { endSelection, hasNothingToCancel } from './scene/hasNothingToCancel';

export interface WhiteboardEditorProps {
  readonly noteId: number;
  readonly viewOnly?: boolean;
  /** Hands over what reads the scene as the note would store it: null while the drawing isn't ready. */
  readonly onGetContent?: (getSceneContent: () => Promise<string | null>) => void;
  readonly onExportPNG?: (exportScenePng: () => Promise<void>) => void;
  /** Told when the board has drawn itself, or can't. */
  readonly onShown?: () => void;
  /** Hears Escape first while there is nothing to cancel: the component would take the key even then. */
  readonly onIdleEscape?: (event: KeyboardEvent) => void;
}

/** Shows a whiteboard note in all the room it is given, and saves what is drawn on it. */
export function WhiteboardEditor({
  noteId,
  viewOnly = false,
  onGetContent,
  onExportPNG,
  onShown,
  onIdleEscape,
}: WhiteboardEditorProps) {
  const component = use(loadDrawingComponent());
  const { editing, canvas, api, loadError, saveError } = useWhiteboardEditing(noteId, viewOnly);
  const [container, setContainer] = useState<HTMLElement | null>(null);
  const { palette } = useTheme();
  const isDark = palette.mode === 'dark';
  const primaryColor = palette.primary.main;
  const look = useMemo(() => whiteboardThemeOverrides({ isDark, primaryColor }), [isDark, primaryColor]);
  useEffect(() => void onGetContent?.(editing.getSceneContent), [editing, onGetContent]);
  useEffect(() => void onExportPNG?.(editing.exportScenePng), [editing, onExportPNG]);
  const isShown = api !== undefined || loadError !== undefined;
  useEffect(() => {
    if (!isShown || !onShown) return;
    // The editor's own controls follow the drawing one frame later.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(onShown);
    });
    return () => cancelAnimationFrame(frame);
  }, [isShown, onShown]);
  useEffect(() => (container ? letFocusGo(container) : undefined), [container]);
  useEffect(() => (container ? reopenText(container) : undefined), [container]);
  useEffect(() => (container && api ? closePalettes(container, api) : undefined), [container, api]);
  useEffect(() => {
    if (!container || !api) return;
    // When the window changes its size, the component would go on showing the controls for the size before.
    const sizes = new ResizeObserver(() => api.refresh());
    sizes.observe(container);
    return () => sizes.disconnect();
  }, [container, api]);
  useEffect(() => {
    // One that is only shown has no use for keys.
    return container && !viewOnly ? leadKeysTo(container, () => leavePalette(container)) : undefined;
  }, [container, viewOnly]);
  useEffect(() => {
    return container && !viewOnly ? leadDialogs(container) : undefined;
  }, [container, viewOnly]);
  useEffect(() => {
    return container && api && !viewOnly ? takeKeyboard(container) : undefined;
  }, [container, api, viewOnly]);

  // A failure shows in the banner.
  const saveNow = () => editing.flush().catch(() => undefined);
  // The same board may be open in another window or embed. What is drawn there next would be written over what waits here.
  const saveOnLeaving = () => editing.openBoard?.hasUnsavedContent && saveError === undefined && saveNow();
  const offerEscape = (event: KeyboardEvent) => {
    // What is open closes first. Menus and dialogs of the editor's own stand elsewhere in the page.
    const isOnBoard =
      event.target instanceof Element &&
      event.currentTarget.contains(event.target) &&
      !event.target.closest(PARTS.popUp);
    if (event.key !== 'Escape' || !isOnBoard || !api || !hasNothingToCancel(api)) return;
    if (!viewOnly && !isTyping(event.target) && endSelection(api)) event.stopPropagation();
    else onIdleEscape?.(event);
  };
  // Text that grows above an embedded board moves it, and the component would draw beside the pointer.
  const findPlace = () => api?.refresh();

  return (
    <Box
      data-whiteboard-editor
      onKeyDownCapture={offerEscape}
      onPointerEnter={findPlace}
      onPointerLeave={saveOnLeaving}
      sx={frameSx}
    >
      <GlobalStyles styles={whiteboardDialogOverrides({ isDark, primaryColor })} />
      <Box
        ref={setContainer}
        data-view-only={viewOnly || undefined}
        // With the scene, or its controls would come one by one and push each other aside.
        style={{ opacity: api ? undefined : 0 }}
        sx={look}
      >
        {canvas && container && (
          <DrawingSurface
            key={canvas.key}
            component={component}
            editing={editing}
            canvas={canvas}
            container={container}
            viewOnly={viewOnly}
            isDark={isDark}
          />
        )}
        {api && viewOnly && <FloatingFitButton api={api} />}
      </Box>
      {container && !viewOnly && (
        <EditControls key={noteId} editing={editing} api={api} container={container} />
      )}
      {loadError !== undefined && (
        <Alert severity="error" sx={{ margin: 2 }}>
          {loadError}
        </Alert>
      )}
      {saveError !== undefined && (
        <Alert severity="error" sx={saveErrorSx} action={<Button onClick={saveNow}>重试</Button>}>
          {saveError}
        </Alert>
      )}
      {!canvas && loadError === undefined && (
        <CircularProgress size={28} aria-label="正在打开画布…" sx={spinnerSx} />
      )}
    </Box>
  );
}

const frameSx = {
  position: 'relative',
  flex: 1,
  height: '100%',
  minHeight: 0,
  overflow: 'hidden',
  containerType: 'size',
  // The component's layers reach up to those of our dialogs.
  isolation: 'isolate',
} as const;

/** Over the board, on which the user may be writing. */
const saveErrorSx = {
  position: 'absolute',
  insetInline: 16,
  bottom: 72,
  zIndex: 10,
  width: 'fit-content',
  marginInline: 'auto',
} as const;

const spinnerSx = {
  position: 'absolute',
  inset: 0,
  margin: 'auto',
  // A board that is about to show doesn't flash it.
  transition: 'opacity 120ms ease 220ms',
  '@starting-style': { opacity: 0 },
} as const;
