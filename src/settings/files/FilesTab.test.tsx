/*
 * Tests the file settings through the rendered tab: when and how the attachment limit is stored,
 * and what happens when a file type can't be saved. `open` starts a fake core with working
 * answers, and a test overrides the ones it wants to fail. The core's record of calls shows what
 * was written.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { PAGE_ANSWERS, renderTab } from '../shared/renderTab';
import { FilesTab } from './FilesTab';

const PDF = { id: 'pdf', name: 'PDF', format: 'document', extensions: ['pdf'] } as const;

async function open(answers: Parameters<typeof startFakeCore>[0] = {}) {
  // The order of the spreads matters: a test's own answers come last and win over the defaults.
  const core = startFakeCore({
    ...PAGE_ANSWERS,
    'setting:set': (_key, data) => ({ success: true, data }),
    'external-file:get-file-types': () => ({ success: true, data: { types: [PDF], enabled: ['pdf'] } }),
    ...answers,
  });
  await renderTab(<FilesTab />);
  return core;
}

const limitField = () => screen.getByRole<HTMLInputElement>('spinbutton');

// 12.7 is rounded down to 12, and -3 is no valid limit, so the default of 50 takes its place.
it.each([
  ['', 0],
  ['12.7', 12],
  ['-3', 50],
])('stores the limit "%s" as %i once the field is left', async (value, stored) => {
  const core = await open();
  fireEvent.change(limitField(), { target: { value } });
  // Typing alone writes nothing; the blur does.
  expect(core.asked('setting:set')).toEqual([]);
  await act(async () => void fireEvent.blur(limitField()));
  expect(core.asked('setting:set')).toEqual([['attachmentMaxSizeMB', stored]]);
  expect(limitField().value).toBe(String(stored));
});

// The field is never left here, so the write can come only from the flush. A sync may run while
// the user is still typing, and half a number must not be stored then.
it('stores the limit that is still being typed when the program quits, and not for a sync', async () => {
  const core = await open();
  fireEvent.change(limitField(), { target: { value: '1' } });
  await act(() => flushEditorSaves({ reason: 'sync' }));
  expect(core.asked('setting:set')).toEqual([]);
  await act(() => flushEditorSaves({ reason: 'close' }));
  expect(core.asked('setting:set')).toEqual([['attachmentMaxSizeMB', 1]]);
});

it('locks the limit when the stored one could not be read', async () => {
  // The field would show the default here, and leaving it would store that over the unread limit.
  await open({ 'setting:get-all': () => ({ success: false, error: 'locked' }) });
  expect(limitField().disabled).toBe(true);
});

it('takes a file type back, and announces no change, when it is not saved', async () => {
  const heard = vi.fn();
  window.addEventListener('zezar:file-types-changed', heard, { once: true });
  const core = await open({ 'external-file:set-file-types': () => ({ success: false, error: '磁盘已满' }) });
  const toggle = screen.getByRole<HTMLInputElement>('switch', { name: '用 Zezar 打开PDF' });
  // The async `act` waits for the refused answer, so the checks below see the state after it.
  await act(async () => toggle.click());

  // One call with one argument, the empty list: the switch did ask to turn the last type off.
  expect(core.asked('external-file:set-file-types')).toEqual([[[]]]);
  expect(screen.getByText('磁盘已满')).toBeTruthy();
  // On again, although the click had turned it off.
  expect(toggle.checked).toBe(true);
  expect(heard).not.toHaveBeenCalled();
});
