import type { DrawingApi } from './componentScene';

/** No tool is taken up, no line half drawn and nothing open that Escape would end. */
export function hasNothingToCancel(api: DrawingApi): boolean {
  const state = api.getAppState();
  const underWay = [
    state.newElement,
    state.multiElement,
    state.editingLinearElement,
    state.croppingElementId,
    state.contextMenu,
    state.openPopup,
    state.openMenu,
    state.openDialog,
  ];
  return ['selection', 'hand'].includes(state.activeTool.type) && !underWay.some(Boolean);
}
