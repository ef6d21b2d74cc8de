import type { ExcalidrawElement } from '@excalidraw/excalidraw/element/types';
import { flushSync } from 'react-dom';
import { isNoteCard } from '../../../common/isNoteCard';
import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from '../scene/componentScene';
import { type DoubleClicked, writeInGroups } from './writeInGroups';

interface Beginning {
  readonly sceneX: number;
  readonly sceneY: number;
  /** The shape to which the text would belong. */
  readonly container?: ExcalidrawElement | null;
}

/** The component, as far as it begins a text: with its tool, by a double click or by the Enter key. */
interface Writer extends DoubleClicked {
  startTextEditing: (beginning: Beginning) => void;
  getTextBindableContainerAtPosition?: (x: number, y: number) => ExcalidrawElement | null;
}

/** On the screen. The component takes what is nearer for hit. */
const GAP = 12;
/** For a line above the buttons at the bottom. */
const ROOM = 100;
const HOLDERS: ReadonlySet<string> = new Set(['rectangle', 'diamond', 'ellipse']);
const taught = new WeakSet<object>();

/** A card's label is written anew from its note. What the user writes on a card becomes a text of its own, or it would be lost. */
export function writeBelowCards(component: DrawingComponent, api: DrawingApi, app: object): void {
  if (!isWriter(app) || taught.has(app)) return;
  taught.add(app);
  const { getCommonBounds } = component;
  holdWordsInFrames(app, getCommonBounds, api);
  writeInGroups(component, api, app);
  const start = app.startTextEditing;
  app.startTextEditing = (beginning) => {
    const text = app.getTextElementAtPosition(beginning.sceneX, beginning.sceneY);
    const holder = api.getSceneElements().find(({ id }) => id === text?.containerId);
    const card = [beginning.container, holder].find((element) => element && isNoteCard(element));
    if (!card) return start(beginning);

    const { zoom, scrollX, scrollY, height } = api.getAppState();
    const gap = GAP / zoom.value;
    const findPlaceBelow = (element: ExcalidrawElement) => getCommonBounds([element])[3] + gap;
    let y = findPlaceBelow(card);
    // Also below what was written there before.
    for (let above = app.getTextElementAtPosition(card.x, y); above && findPlaceBelow(above) > y; ) {
      y = findPlaceBelow(above);
      above = app.getTextElementAtPosition(card.x, y);
    }
    const view = {
      scrollX: Math.max(scrollX, gap - card.x),
      scrollY: Math.min(scrollY, (height - ROOM) / zoom.value - y),
    };
    // At once: the browser would move the whole component to show a text that begins out of sight.
    flushSync(() => api.updateScene({ appState: view }));
    start({ sceneX: card.x, sceneY: y });
  };
}

/** A frame lies before all that is in it, and the component asks no further: the words of a box would not belong to it. */
function holdWordsInFrames(
  app: Writer,
  getCommonBounds: DrawingComponent['getCommonBounds'],
  api: DrawingApi,
): void {
  const find = app.getTextBindableContainerAtPosition?.bind(app);
  if (!find) return;
  app.getTextBindableContainerAtPosition = (x, y) => {
    const found = find(x, y);
    if (found) return found;
    const isFrame = ({ type }: ExcalidrawElement) => type === 'frame' || type === 'magicframe';
    const hit = api.getSceneElements().filter((element) => {
      const [left, top, right, bottom] = getCommonBounds([element]);
      return x >= left && x <= right && y >= top && y <= bottom;
    });
    if (!hit.some(isFrame)) return found;
    const foremost = hit.findLast((element) => !isFrame(element));
    return foremost && HOLDERS.has(foremost.type) ? foremost : found;
  };
}

function isWriter(app: object): app is Writer {
  return ['startTextEditing', 'getTextElementAtPosition', 'handleCanvasDoubleClick'].every(
    (name) => name in app,
  );
}
