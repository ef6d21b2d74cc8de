/*
 * Mounts the drawing component for one canvas and ties it to the editing around it. The component
 * hands over its api first, which is kept in a ref, and then reports each change; the first report
 * completes the setup, later ones go to `editing.track` and to the followers of pictures and
 * texts. Drops and pastes reach the board through `getBoard`, which the surrounding guard calls at
 * the time of each event. Everything that changes between renders lives in refs, so a report from
 * the component causes no render here.
 */
import { memo, useRef, useState } from 'react';
import type { WhiteboardImage } from '../../common/types/notes/whiteboard';
import { type DrawingComponent, forComponent } from '../utils/whiteboards/drawingComponent';
import { styleValues } from '../utils/whiteboards/normalizeSceneElements';
import { DrawingMenu } from './DrawingMenu';
import { DropGuard } from './DropGuard';
import { addToLeftBoard } from './editing/addToLeftBoard';
import type { Canvas, WhiteboardEditing } from './editing/WhiteboardEditing';
import { openBoardLink } from './openBoardLink';
import { registerStep } from './scene/arrowMoves';
import { teachClipboard } from './scene/boardClipboard';
import { tellErrors } from './scene/componentErrors';
import { closePasted, type DrawingApi } from './scene/componentScene';
import { giveBackSteps, meetComponent } from './scene/componentSteps';
import type { PictureBoard } from './scene/insertPictures';
import { PictureSteps } from './scene/PictureSteps';
import { placeChart, takeCells } from './scene/pastedCells';
import { fromAddresses } from './scene/photos/storedPictures';
import { TextSizes } from './scene/TextSizes';
import { identifyPicture } from './scene/wholePictures';
import { useDrawingLanguage } from './useDrawingLanguage';

interface DrawingSurfaceProps {
  readonly component: DrawingComponent;
  readonly editing: WhiteboardEditing;
  readonly canvas: Canvas;
  readonly container: HTMLElement;
  readonly viewOnly: boolean;
  readonly isDark: boolean;
}

/** The drawing component for one canvas. Another canvas needs a new one. */
export const DrawingSurface = memo(
  ({ component, editing, canvas, container, viewOnly, isDark }: DrawingSurfaceProps) => {
    const api = useRef<DrawingApi>(undefined);
    const pictures = useRef<PictureSteps>(undefined);
    const texts = useRef<TextSizes>(undefined);
    const isMet = useRef(false);
    // Built once, on mount: a later `canvas` prop would not reach the component. The editor's
    // current style is spread last, so it wins over the same values in the drawing's own
    // `appState`.
    const [initialData] = useState(() => {
      const { appState, ...scene } = forComponent(canvas.drawing);
      return { ...scene, appState: { ...appState, ...styleValues(editing.getStyle()) } };
    });

    // Looks up the open board at the time of the call, and gives undefined when none is open.
    const store = async (picture: WhiteboardImage) => editing.openBoard?.note.storePicture(picture);
    // Asked anew for each event, because the answer changes: undefined before the api has come,
    // without an open board and in view-only mode.
    const getBoard = (): PictureBoard | undefined => {
      const { openBoard } = editing;
      const shown = api.current;
      if (!openBoard || !shown || viewOnly) return undefined;
      return {
        component,
        api: shown,
        store,
        // Bound to the board that was open when the event came, even if another one is opened
        // while pictures are still being read.
        expect: () => openBoard.expectPicture(),
        // For use after waiting. If note A was open at the drop and B is open now, the ids differ
        // and nothing is found; with A still open it is the api the store holds now, which may
        // belong to a newer component than `shown`.
        findApi: () =>
          editing.openBoard?.note.id === openBoard.note.id ? editing.store.getState().api : undefined,
        // The counterpart for a board that was left meanwhile: the addition goes to the note of
        // the event, not to the one now open.
        addToLeft: (...addition) => addToLeftBoard(openBoard.note, ...addition),
      };
    };

    return (
      <DropGuard getBoard={getBoard}>
        <component.Excalidraw
          initialData={initialData}
          // It comes before the scene is in place, so it is handed on with the first report.
          excalidrawAPI={(given) => {
            api.current = given;
            // Both followers belong to this one api and are fed with the elements of each tracked
            // report.
            pictures.current = new PictureSteps(component, given);
            texts.current = new TextSizes(component, given);
            registerStep(component, given);
            teachClipboard();
            tellErrors(given);
          }}
          onChange={(elements, appState, files) => {
            if (!api.current) return;
            // Set before the steps are given back, since that makes the component report again and
            // the second report has to pass this block.
            if (!isMet.current) {
              isMet.current = true;
              meetComponent(container);
              // It reports again.
              if (canvas.steps) return giveBackSteps(component, api.current, canvas.steps);
            }
            // A first report with steps to give back has returned above, so tracking starts with
            // the report that follows it.
            const isMoving = appState.selectedElementsAreBeingDragged;
            editing.track(canvas, api.current, { elements, appState, files }, isMoving);
            pictures.current?.follow(elements);
            texts.current?.follow(elements);
          }}
          onLinkOpen={(...opened) => openBoardLink(component, api.current, opened)}
          validateEmbeddable={false}
          onPaste={(pasted, event) => {
            const files = pasted.files ?? {};
            // First of all: the component goes on with the record even when something here fails.
            const isWanted = closePasted(pasted, event);
            editing.takeInPictures(fromAddresses(files));
            takeCells(api.current, [pasted, event]);
            return isWanted;
          }}
          onDuplicate={(...elements) => placeChart(component, api.current, ...elements)}
          generateIdForFile={(file) => identifyPicture(api.current, file, store)}
          viewModeEnabled={viewOnly}
          theme={isDark ? 'dark' : 'light'}
          langCode={useDrawingLanguage()}
          aiEnabled={false}
          UIOptions={{
            canvasActions: { loadScene: false, export: false, saveAsImage: false, saveToActiveFile: false },
          }}
        >
          <DrawingMenu component={component} />
        </component.Excalidraw>
      </DropGuard>
    );
  },
);
