/*
 * Shows a drawing that belongs to no note, for looking or, with `editable`, for trying changes
 * that only the caller's `onChange` hears of. The api arrives in a ref for the event handlers and,
 * if wanted, in the caller's `apiRef`; it enters the state only with the first change, which
 * starts the shape library. The container is kept in state as well, because the effects for
 * dialogs and translation can begin only once the box exists.
 */
import type { ExcalidrawProps } from '@excalidraw/excalidraw/types';
import Box from '@mui/material/Box';
import GlobalStyles from '@mui/material/GlobalStyles';
import { useTheme } from '@mui/material/styles';
import { type RefObject, use, useEffect, useMemo, useRef, useState } from 'react';
import { type Drawing, forComponent, loadDrawingComponent } from '../utils/whiteboards/drawingComponent';
import { DrawingMenu } from './DrawingMenu';
import { DropGuard } from './DropGuard';
import { openBoardLink } from './openBoardLink';
import { leadDialogs } from './panels/leadDialogs';
import { keepTranslated } from './panels/translateDrawingTexts';
import { plainBoardOverrides, whiteboardDialogOverrides } from './panels/whiteboardThemeOverrides';
import { registerStep } from './scene/arrowMoves';
import { teachClipboard } from './scene/boardClipboard';
import { tellErrors } from './scene/componentErrors';
import { closePasted, type DrawingApi } from './scene/componentScene';
import { meetComponent } from './scene/componentSteps';
import { placeChart, takeCells } from './scene/pastedCells';
import { identifyPicture } from './scene/wholePictures';
import { useDrawingLanguage } from './useDrawingLanguage';
import { useShapeLibrary } from './useShapeLibrary';

interface ExternalWhiteboardViewProps {
  /** Read when the view is created. Its pictures stay inside it. */
  readonly whiteboard: Partial<Drawing>;
  readonly isDark: boolean;
  readonly editable?: boolean;
  readonly onChange?: ExcalidrawProps['onChange'];
  readonly apiRef?: RefObject<DrawingApi | null>;
}

/**
 * Spread into the canvas actions below, where only the choice of a background colour depends on
 * `editable`.
 */
const SWITCHED_OFF = {
  loadScene: false,
  saveToActiveFile: false,
  export: false,
  saveAsImage: false,
  clearCanvas: false,
  toggleTheme: false,
} as const;

/** Shows a whiteboard file from outside the notes, and saves nothing. It suspends until the drawing component is there. */
export function ExternalWhiteboardView(props: ExternalWhiteboardViewProps) {
  // Without `editable` the component runs in view and zen mode, and `getBoard` gives nothing to
  // drop or paste on.
  const { whiteboard, isDark, editable = false, onChange, apiRef } = props;
  const component = use(loadDrawingComponent());
  const look = { isDark, primaryColor: useTheme().palette.primary.main };
  const language = useDrawingLanguage();
  // A state instead of a ref: setting it renders again, and the effects below then run with the
  // element.
  const [container, setContainer] = useState<HTMLElement | null>(null);
  useEffect(() => (container ? leadDialogs(container) : undefined), [container]);
  useEffect(() => (container ? keepTranslated(container, language) : undefined), [container, language]);
  // The same api twice: the ref is filled at once for handlers that may be called early, while the
  // state waits for the first change.
  const ownApi = useRef<DrawingApi>(undefined);
  const [shownApi, setShownApi] = useState<DrawingApi>();
  useShapeLibrary(shownApi);
  // Of the saved view only the background colour is taken over. Scroll position and zoom are
  // dropped, and `scrollToContent` brings the drawing into sight instead. The memo keeps the same
  // object until another whiteboard is passed.
  const initialData = useMemo(() => {
    const { appState, ...scene } = forComponent(whiteboard);
    return {
      ...scene,
      appState: { viewBackgroundColor: appState.viewBackgroundColor },
      scrollToContent: true,
    };
  }, [whiteboard]);

  // Has no `store`, so pictures are not written to a note. No other board can take this one's
  // place in the view, so `findApi` simply returns the api of the event.
  const getBoard = () => {
    const api = ownApi.current;
    return editable && api ? { component, api, findApi: () => api } : undefined;
  };

  return (
    <Box ref={setContainer} sx={plainBoardOverrides(look)}>
      <GlobalStyles styles={whiteboardDialogOverrides(look)} />
      <DropGuard getBoard={getBoard}>
        <component.Excalidraw
          initialData={initialData}
          excalidrawAPI={(api) => {
            ownApi.current = api;
            if (apiRef) apiRef.current = api;
            registerStep(component, api);
            teachClipboard();
            tellErrors(api);
            // A double click can come before any key, and the words of a drawn card have to open then.
            const stop = api.onChange(() => {
              // Ends the subscription first, so the steps below run once and not with each change.
              stop();
              setShownApi(api);
              meetComponent(document.body);
            });
          }}
          onChange={onChange}
          onLinkOpen={(...opened) => openBoardLink(component, ownApi.current, opened)}
          validateEmbeddable={false}
          onPaste={(...paste) => {
            takeCells(ownApi.current, paste);
            return closePasted(...paste);
          }}
          onDuplicate={(...elements) => placeChart(component, ownApi.current, ...elements)}
          generateIdForFile={(file) => identifyPicture(ownApi.current, file)}
          viewModeEnabled={!editable}
          zenModeEnabled={!editable}
          theme={isDark ? 'dark' : 'light'}
          langCode={language}
          aiEnabled={false}
          UIOptions={{ canvasActions: { ...SWITCHED_OFF, changeViewBackgroundColor: editable } }}
        >
          <DrawingMenu component={component} />
        </component.Excalidraw>
      </DropGuard>
    </Box>
  );
}
