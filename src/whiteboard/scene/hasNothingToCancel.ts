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

/** Answers whether anything was selected. For Escape, which the component doesn't take for that. */
export function endSelection(api: DrawingApi): boolean {
  const { selectedElementIds, editingGroupId } = api.getAppState();
  if (Object.keys(selectedElementIds).length === 0 && editingGroupId === null) return false;
  const appState = { selectedElementIds: {}, selectedGroupIds: {}, editingGroupId: null };
  api.updateScene({ appState: { ...appState, selectedLinearElement: null } });
  return true;
}
