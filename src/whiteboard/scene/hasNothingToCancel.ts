import type { KeyboardEvent } from 'react';
import { isTyping } from '../../utils/dom/isTyping';
import { focusCanvas } from '../panels/componentParts';
import type { DrawingApi } from './componentScene';

/** No tool is taken up, no line half drawn and nothing open that Escape would end. */
export function hasNothingToCancel(api: DrawingApi): boolean {
  return !isBusy(api) && !isLibraryOpen(api);
}

/** For each key on the board. The component has Escape close its library, but keeps the key from where it listens for that. */
export function closeLibrary(event: KeyboardEvent, api: DrawingApi | undefined): void {
  if (event.key !== 'Escape' || isTyping(event.target) || !api || isBusy(api) || !isLibraryOpen(api)) return;
  event.stopPropagation();
  api.updateScene({ appState: { openSidebar: null } });
}

/** The component ends a frame's name on Escape, but opens it again at once, and then no shape can be moved. */
export function endFrameName(event: KeyboardEvent<HTMLElement>, api: DrawingApi | undefined): void {
  if (event.key !== 'Escape' || !api?.getAppState().editingFrame) return;
  event.stopPropagation();
  focusCanvas(event.currentTarget);
}

function isLibraryOpen(api: DrawingApi): boolean {
  const { openSidebar, defaultSidebarDockedPreference: isDocked } = api.getAppState();
  return openSidebar !== null && !isDocked;
}

function isBusy(api: DrawingApi): boolean {
  const state = api.getAppState();
  const underWay = [
    state.newElement,
    state.multiElement,
    state.editingLinearElement,
    state.croppingElementId,
    state.contextMenu,
    state.openPopup,
    state.openMenu === 'canvas', // not the properties of the narrow layout, which don't hear Escape
    state.openDialog,
  ];
  return !['selection', 'hand'].includes(state.activeTool.type) || underWay.some(Boolean);
}

/** Answers whether anything was selected. For Escape, which the component doesn't take for that. */
export function endSelection(api: DrawingApi): boolean {
  const { selectedElementIds, editingGroupId } = api.getAppState();
  if (Object.keys(selectedElementIds).length === 0 && editingGroupId === null) return false;
  const appState = { selectedElementIds: {}, selectedGroupIds: {}, editingGroupId: null };
  api.updateScene({ appState: { ...appState, selectedLinearElement: null } });
  return true;
}
