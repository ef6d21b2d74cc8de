import type { ExcalidrawImperativeAPI } from '@excalidraw/excalidraw/types';

/**
 * The elements that the user is drawing, writing or moving, which the component changes in place. Nothing when the hand is
 * empty.
 */
export function findInHand(api: ExcalidrawImperativeAPI): readonly string[] | undefined {
  const state = api.getAppState();
  const isPressed = state.cursorButton === 'down';
  const ids = [
    state.newElement?.id,
    state.multiElement?.id,
    state.editingTextElement?.id,
    state.editingLinearElement?.elementId,
    state.croppingElementId,
    ...(isPressed ? Object.keys(state.selectedElementIds) : []),
  ].filter((id) => typeof id === 'string');
  return isPressed || ids.length > 0 ? ids : undefined;
}
