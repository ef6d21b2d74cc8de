import type { KeyboardEvent, MouseEvent } from 'react';
import { flushSync } from 'react-dom';
import { isTyping } from '../../utils/dom/isTyping';
import { focusCanvas, PARTS } from '../panels/componentParts';
import type { DrawingApi } from './componentScene';
import type { PictureBoard } from './insertPictures';

type Board = Pick<PictureBoard, 'api' | 'component'>;

/**
 * The component copies a frame with all that stands in it, but takes only the frame itself away. What was cut would stay, and
 * come once more where it is pasted.
 */
export function cutWholeFrames(event: KeyboardEvent, board: Board): void {
  const { target, key, ctrlKey, metaKey } = event;
  const isCutting = key.toLowerCase() === 'x' && (ctrlKey || metaKey);
  if (!isCutting || isTyping(target) || findContents(board.api).size === 0) return;
  event.preventDefault();
  event.stopPropagation();
  document.dispatchEvent(new window.ClipboardEvent('copy', { bubbles: true, cancelable: true }));
  selectContents(board);
  target.dispatchEvent(
    new window.KeyboardEvent('keydown', { key: 'Delete', bubbles: true, cancelable: true }),
  );
}

/** Who has chosen a frame with all that is in it means that, too. A frame that was clicked leaves its contents on the board. */
export function deleteWholeFrames({ key, target }: KeyboardEvent, board: Board): void {
  if (!/^(?:Delete|Backspace)$/.test(key) || isTyping(target)) return;
  const { selectedElementIds } = board.api.getAppState();
  const contents = findContents(board.api);
  // Words are chosen with their shape, and what is locked can't be.
  const isAll = board.api
    .getSceneElements()
    .filter(({ id }) => contents.has(id))
    .every((one) => one.locked || selectedElementIds[(one.type === 'text' && one.containerId) || one.id]);
  if (isAll && [...contents].some((id) => selectedElementIds[id])) selectContents(board);
}

/** What the component's menu does with frames is done by the key that it names, and so with their contents. */
export function chooseByKey(event: MouseEvent<HTMLElement>, { api }: Board): void {
  const { target, currentTarget } = event;
  const item =
    target instanceof Element ? target.closest<HTMLElement>(`${PARTS.contextMenu} [data-testid]`) : null;
  const key = KEYS.get(item?.dataset.testid);
  if (!key || findContents(api).size === 0) return;
  event.preventDefault();
  event.stopPropagation();
  flushSync(() => api.updateScene({ appState: { contextMenu: null } }));
  focusCanvas(currentTarget);
  const press = new window.KeyboardEvent('keydown', { ...key, bubbles: true, cancelable: true });
  document.activeElement?.dispatchEvent(press);
}

const KEYS: ReadonlyMap<string | undefined, KeyboardEventInit> = new Map([
  ['cut', { key: 'x', code: 'KeyX', ctrlKey: true }],
  ['deleteSelectedElements', { key: 'Delete', code: 'Delete' }],
]);

function findContents(api: DrawingApi): ReadonlySet<string> {
  const { selectedElementIds } = api.getAppState();
  const inFrames = api.getSceneElements().filter(({ frameId }) => frameId && selectedElementIds[frameId]);
  return new Set(inFrames.map(({ id }) => id));
}

/** At once, since the component hears of a key next, and as a part of the step that this makes. It keeps what is in a frame. */
function selectContents({ api, component }: Board): void {
  const contents = findContents(api);
  const elements = api
    .getSceneElementsIncludingDeleted()
    .map((one) => (contents.has(one.id) ? component.newElementWith(one, { frameId: null }) : one));
  const selected = Object.fromEntries([...contents].map((id) => [id, true as const]));
  const { selectedElementIds } = api.getAppState();
  flushSync(() =>
    api.updateScene({
      elements,
      appState: { selectedElementIds: { ...selectedElementIds, ...selected } },
      captureUpdate: component.CaptureUpdateAction.EVENTUALLY,
    }),
  );
}
