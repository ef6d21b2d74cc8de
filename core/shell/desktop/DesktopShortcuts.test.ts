import { expect, it, vi } from 'vitest';
import { createRecordingShell } from '../recording/RecordingShell';

const WINDOW = { page: 'index', width: 800, height: 600 } as const;

it('lets the keys work in every window where none can be system-wide', async () => {
  const { shell, desktop, pages } = createRecordingShell('/nowhere');
  desktop.hasShortcuts = false;
  const inspector = { key: 'F12' };
  const heldBack = vi.fn();
  const first = shell.windows.create(WINDOW);
  first.on('key-held-back', heldBack);
  first.holdBackKeys([inspector]);
  const pressed = vi.fn();
  expect(await shell.shortcuts.register('CmdOrCtrl+Shift+N', pressed)).toBe(true);
  expect(await shell.shortcuts.register('Ctrl+Shift+n', pressed), 'the same key').toBe(false);
  const second = shell.windows.create(WINDOW);
  await vi.waitFor(() => expect(pages.heldBackKeys.has(second.id)).toBe(true), 10_000);

  const [own, shared] = pages.heldBackKeys.get(first.id) ?? [];
  expect([own, shared]).toEqual([
    inspector,
    { key: 'n', control: true, shift: true, alt: false, meta: false },
  ]);
  expect(pages.heldBackKeys.get(second.id)).toEqual([shared]);
  for (const key of [own, shared]) if (key) pages.emit('key-held-back', first.id, key);
  expect([heldBack.mock.calls, pressed.mock.calls.length]).toEqual([[[inspector]], 1]);

  shell.shortcuts.unregister('CmdOrCtrl+Shift+N');
  expect(pages.heldBackKeys.get(second.id)).toEqual([]);
});
