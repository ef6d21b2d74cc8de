/*
 * Checks the sidebar functions on the real stores, in a test window whose width can be set. Each
 * test looks at two flags, docked and overlaid, because which of them counts depends on the width.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { useStore } from '../../store/useStore';
import { resetWindow } from '../testWindow';
import { closeOverlayAfterChoice, collapseSidebar, toggleSidebar, toggleTrash } from './sidebarState';
import { useWindowStore } from './useWindowStore';

let setWidth: (width: number) => void;
let end: () => void;

beforeEach(() => {
  ({ setWidth } = resetWindow());
  end = closeOverlayAfterChoice();
});
// The stores outlive a test, so the subscriptions have to be ended or they would pile up.
afterEach(() => end());

const shown = () => {
  const { isSidebarDocked, isSidebarOverlaid } = useWindowStore.getState();
  return { docked: isSidebarDocked, overlaid: isSidebarOverlaid };
};

it('goes and comes back beside the content of a wide window', () => {
  collapseSidebar();
  expect(shown()).toEqual({ docked: false, overlaid: false });
  toggleSidebar();
  expect(shown()).toEqual({ docked: true, overlaid: false });
});

// Each case must close the overlay and leave the docked flag alone. The limit is 899.95px, so 899
// is narrow and 900 no longer is.
it.each([
  ['a note is chosen', () => useStore.getState().setSelectedNoteId(1)],
  ['another view opens', () => useStore.getState().setCurrentView('settings')],
  ['the window widens', () => setWidth(900)],
  ['it is closed', collapseSidebar],
  ['it is toggled', toggleSidebar],
])('floats over a narrow window until %s', (_event, happen) => {
  setWidth(899);
  toggleSidebar();
  expect(shown()).toEqual({ docked: true, overlaid: true });
  // The search query isn't among the watched choices, so typing must not close the sidebar.
  useStore.getState().setSearchQuery('typing changes nothing');
  expect(shown().overlaid).toBe(true);
  happen();
  expect(shown()).toEqual({ docked: true, overlaid: false });
});

it('shows what is in the trash when that opens', () => {
  const core = startFakeCore();
  setWidth(800);
  // Starts undocked, so that the flag can only become true through toggleTrash.
  useWindowStore.setState({ isSidebarDocked: false });
  toggleTrash();
  expect(shown()).toEqual({ docked: true, overlaid: true });
  expect([useStore.getState().noteTrashOpen, core.asked('note:get-deleted').length]).toEqual([true, 1]);
  toggleTrash();
  // Still one request: closing the trash loads nothing.
  expect([useStore.getState().noteTrashOpen, core.asked('note:get-deleted').length]).toEqual([false, 1]);
});
