/*
 * Runs the notice against a fake core that reports only note 1 as open, then switches to note 2
 * and pushes window events, to see that the alert follows the shown note alone.
 */
import { act, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { renderInPage } from '../../theme/renderInPage';
import { ErrorProvider } from '../../ui/notify/ErrorProvider';
import { StandaloneNotice } from './StandaloneNotice';

const page = (noteId: number) => (
  <ErrorProvider>
    <StandaloneNotice noteId={noteId} />
  </ErrorProvider>
);
const isShown = () => screen.queryByRole('alert') !== null;

test('warns while the shown note is open in a window of its own', async () => {
  const core = startFakeCore({ 'window:is-note-open': (id) => ({ success: true, isOpen: id === 1 }) });
  const { rerender } = renderInPage(page(1));
  // The empty async act lets the promise of the query settle and its state update render before
  // the alert is looked for.
  await act(async () => {});
  expect(isShown()).toBe(true);

  rerender(page(2));
  await act(async () => {});
  expect(isShown()).toBe(false);
  // Note 3 is not on show, so its event must leave the alert hidden.
  act(() => core.push('window:created', { noteId: 3, windowId: 'note-3' }));
  expect(isShown()).toBe(false);
  act(() => core.push('window:created', { noteId: 2, windowId: 'note-2' }));
  expect(isShown()).toBe(true);
  act(() => core.push('window:closed', { noteId: 2, windowId: 'note-2' }));
  expect(isShown()).toBe(false);
});
