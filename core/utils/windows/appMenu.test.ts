/*
 * Checks the macOS application menu against a recording shell, without a real menu bar. Each test
 * installs the menu; the spy catches what would have been set, and `choose` clicks an entry by its
 * label. The effects are then read from the recording: messages pushed to pages and opened paths.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { MenuItem } from '../../shell';
import { createRecordingShell, type RecordingShell } from '../../shell/recording/RecordingShell';
import { installAppMenu } from './appMenu';

let recording: RecordingShell;
let menus: (readonly MenuItem[])[];

beforeEach(() => {
  recording = createRecordingShell('/nowhere');
  recording.program.platform = 'darwin';
  menus = [];
  vi.spyOn(recording.shell, 'setApplicationMenu').mockImplementation((items) => menus.push(items));
});

/**
 * Submenus are flattened away, so only entries inside them can be found, and the first with the
 * label wins. Entries that carry a role have no click and throw here, as an unknown label does.
 */
function choose(label: string): void {
  const search = (items: readonly MenuItem[]): readonly MenuItem[] =>
    items.flatMap((item) => (item.type === 'submenu' ? search(item.items) : [item]));
  const item = search(menus.flat()).find((item) => 'label' in item && item.label === label);
  if (!item || !('click' in item) || !item.click) throw new Error(`Nothing to choose: ${label}`);
  item.click();
}

it('is for macOS only', () => {
  recording.program.platform = 'linux';
  installAppMenu({ getMainWindow: () => undefined, shell: recording.shell });
  expect(menus).toEqual([]);
});

it('brings the hidden window forward and hands it the command', async () => {
  const window = recording.shell.windows.create({ page: 'index', width: 800, height: 600, show: false });
  await window.loaded;
  installAppMenu({ getMainWindow: () => window, shell: recording.shell });
  choose('新建笔记');
  choose('待办');
  expect([window.isVisible(), window.isFocused()]).toEqual([true, true]);
  expect(recording.pages.pushed.map(({ channel, payload }) => [channel, payload])).toEqual([
    ['app-menu:command', { command: 'new-note' }],
    ['app-menu:command', { command: 'view', payload: 'todo' }],
  ]);

  // The installed menu outlives its window. A click after that must neither throw nor push a third
  // message.
  window.destroy();
  choose('新建笔记');
  expect(recording.pages.pushed).toHaveLength(2);
});

it('opens the folder with the logs', () => {
  installAppMenu({ getMainWindow: () => undefined, shell: recording.shell });
  choose('打开日志文件夹');
  expect(recording.opened).toEqual(['/nowhere']);
});
