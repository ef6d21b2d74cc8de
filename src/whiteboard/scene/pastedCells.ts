import type { ExcalidrawElement } from '@excalidraw/excalidraw/element/types';
import type { ExcalidrawProps } from '@excalidraw/excalidraw/types';
import { isTabSeparatedTable } from '../../markdown/text/markdownTables';
import { rememberFocus } from '../../utils/dom/rememberFocus';
import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from './componentScene';

type Paste = Parameters<NonNullable<ExcalidrawProps['onPaste']>>;
type Spreadsheet = NonNullable<Paste[0]['spreadsheet']>;
type Elements = readonly ExcalidrawElement[];

const GAP = 32;

/**
 * Puts pasted cells on the board as a line for each row. By itself the component only asks which chart to make of their numbers,
 * and forgets them when the user wants none.
 */
export function takeCells(api: DrawingApi | undefined, [pasted, event]: Paste): void {
  const { spreadsheet } = pasted;
  if (!api || !(pasted.text || spreadsheet)) return;
  // The component has cut off an empty first cell.
  const text = event?.clipboardData?.getData('text/plain') || pasted.text || '';
  // Where the columns are would be lost: lines stand around their middle, and blanks at their start go.
  pasted.text = isTabSeparatedTable(text) ? text.replace(/ *\t */g, ' | ') : text;
  if (spreadsheet) askForChart(api, spreadsheet);
  pasted.spreadsheet = undefined;
}

function askForChart(api: DrawingApi, data: Spreadsheet): void {
  const giveBack = rememberFocus();
  api.updateScene({ appState: { pasteDialog: { shown: true, data } } });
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
