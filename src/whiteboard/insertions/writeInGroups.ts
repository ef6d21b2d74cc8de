import type { ExcalidrawTextElement } from '@excalidraw/excalidraw/element/types';
import type { MouseEvent } from 'react';
import { flushSync } from 'react-dom';
import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from '../scene/componentScene';

/** The component, as far as it answers a double click. */
export interface DoubleClicked {
  handleCanvasDoubleClick: (event: MouseEvent) => void;
  readonly getTextElementAtPosition: (x: number, y: number) => ExcalidrawTextElement | null;
}

/**
 * The words of a drawn card are grouped with its box. By itself the component would only enter the selected group: what is
 * typed then would choose tools, and Backspace delete the words.
 */
export function writeInGroups(
  { viewportCoordsToSceneCoords }: DrawingComponent,
  api: DrawingApi,
  app: DoubleClicked,
): void {
  const answer = app.handleCanvasDoubleClick;
  app.handleCanvasDoubleClick = (event) => {
    const { x, y } = viewportCoordsToSceneCoords(event, api.getAppState());
    const words = app.getTextElementAtPosition(x, y);
    if (words && words.groupIds.length > 0 && !isLabelByHand(words)) {
      flushSync(() => api.updateScene({ appState: { selectedGroupIds: {} } }));
    }
    answer(event);
  };
}

/** Whoever has grouped labelled shapes wants to reach the shape, which the label covers. */
function isLabelByHand({ containerId, customData }: ExcalidrawTextElement): boolean {
  return containerId !== null && customData?.kind !== 'mermaid-native';
}
