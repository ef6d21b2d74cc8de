import type { ExcalidrawElement } from '@excalidraw/excalidraw/element/types';
import type { ExcalidrawProps } from '@excalidraw/excalidraw/types';
import { rememberFocus } from '../../utils/dom/rememberFocus';
import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from './componentScene';

type Paste = Parameters<NonNullable<ExcalidrawProps['onPaste']>>;
type Elements = readonly ExcalidrawElement[];

const GAP = 32;

/** By itself the component only asks which chart to make of pasted numbers, and forgets them when the user wants none. */
export function keepNumbers(api: DrawingApi | undefined, [pasted, event]: Paste): void {
  const { spreadsheet } = pasted;
  if (!api || !spreadsheet) return;
  Object.assign(pasted, { text: event?.clipboardData?.getData('text/plain'), spreadsheet: undefined });
  const giveBack = rememberFocus();
  api.updateScene({ appState: { pasteDialog: { shown: true, data: spreadsheet } } });
  const stop = api.onChange((_elements, { pasteDialog }) => {
    if (pasteDialog.shown) return;
    stop();
    giveBack();
  });
}

/** The component puts the chart into the middle of the view, and so over the numbers. They are still selected. */
export function placeChart(
  { getCommonBounds }: DrawingComponent,
  api: DrawingApi | undefined,
  all: Elements,
  before: Elements,
): ExcalidrawElement[] | undefined {
  const state = api?.getAppState();
  const numbers = before.filter(({ id }) => state?.selectedElementIds[id]);
  if (!state?.pasteDialog.shown || numbers.length === 0) return undefined;
  const known = new Set(before);
  const chart = all.filter((element) => !known.has(element));
  const [left, , right] = getCommonBounds(numbers);
  const [chartLeft, , chartRight] = getCommonBounds(chart);
  const isRight = left + right <= chartLeft + chartRight;
  const way = isRight ? Math.max(0, right + GAP - chartLeft) : Math.min(0, left - GAP - chartRight);
  return [...before, ...chart.map((element) => ({ ...element, x: element.x + way }))];
}
