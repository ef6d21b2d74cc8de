/*
 * Tests parts of the data tab against a fake core, in which each test lays its own answers over
 * `PAGE_ANSWERS`. They cover a failing refresh of the storage figures, a refused and an incomplete
 * legacy import, and an Obsidian import that goes on while its tab is closed. For the last one the
 * event functions of `appBridge` are replaced too, so that the test can send events itself.
 */
import { act, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { PAGE_ANSWERS, renderTab } from '../shared/renderTab';
import { LegacyImportRow } from './LegacyImportRow';
import { ObsidianImportExport } from './obsidian/ObsidianImportExport';
import { StorageUsageCard } from './StorageUsageCard';

/**
 * The async `act` lets React apply the updates that follow from the click before the test reads
 * the page.
 */
const press = (name: string) => act(async () => screen.getByRole('button', { name }).click());

it('names the folder on a disk of unknown size, and keeps the figures when a refresh fails', async () => {
  const core = startFakeCore({
    ...PAGE_ANSWERS,
    'system:get-storage-usage': () => {
      // Once a second request is recorded the answer is an error, so the figures found after the
      // refresh come from an earlier answer.
      if (core.asked('system:get-storage-usage').length > 1) throw new Error('没有权限');
      const disk = { diskTotalBytes: null, diskAvailableBytes: null, usageRatio: null };
      return { ...disk, userDataPath: '/data', totalBytes: 1536, categories: [], updatedAt: 0 };
    },
  });
  await renderTab(<StorageUsageCard />);
  await press('刷新统计');
  // 1536 bytes are 1.5 times 1024, hence "1.50 KB"; the "--" stands for the ratio that is null.
  for (const text of ['没有权限', '数据目录：/data', '1.50 KB', '--'])
    expect(screen.getByText(text)).toBeTruthy();
});

it('leaves the dialog of a refused import open with the reason', async () => {
  startFakeCore({
    ...PAGE_ANSWERS,
    'data:select-file': () => '/notes.json',
    'data:import-notes': () => ({ success: false, error: '不支持的文件格式' }),
  });
  await renderTab(<LegacyImportRow />);
  await press('导入数据');
  expect(screen.getByText('导入失败：不支持的文件格式')).toBeTruthy();
  // The dialog must not stay locked after a failure, or it couldn't be closed.
  expect(screen.getByRole<HTMLButtonElement>('button', { name: '取消' }).disabled).toBe(false);
});

it('says which notes an import lacks, until that has been read', async () => {
  const errors = ['导入笔记失败: 磁盘已满（Trip）'];
  startFakeCore({
    ...PAGE_ANSWERS,
    'data:select-file': () => '/notes.json',
    'data:import-notes': () => ({ success: true, data: { successCount: 299, errorCount: 1, errors } }),
  });
  await renderTab(<LegacyImportRow />);
  await press('导入数据');
  expect(screen.getByRole('status').textContent).toBe(
    `导入完成！成功导入 299 条笔记，1 条没有导入：\n${errors[0]}`,
  );
});

it('follows an import by its events, also for who comes back to its tab, and stops listening at its end', async () => {
  // Gets its real body when the import is asked for. Until the test calls it the import stays
  // pending, which leaves time for events in between.
  let finish = () => {};
  const core = startFakeCore({
    ...PAGE_ANSWERS,
    'data:import-obsidian-vault': () =>
      new Promise((resolve) => {
        finish = () => resolve({ success: false, error: '磁盘已满' });
      }),
  });
  // The listener is the key, since removal is given the same function; an empty map at the end
  // proves that every one was removed.
  const listeners = new Map<(event: object, payload: object) => void, string>();
  Object.assign(appBridge, {
    on: (channel: string, listener: () => void) => listeners.set(listener, channel),
    removeListener: (_channel: string, listener: () => void) => listeners.delete(listener),
  });
  const push = (name: string, payload: object) =>
    act(() => {
      for (const [listener, channel] of listeners) if (channel === name) listener({}, payload);
    });
  const { unmount } = await renderTab(<ObsidianImportExport />);
  await press('选择 Vault 文件夹导入');
  unmount();
  // Sent while nothing is mounted. The 25 expected below is 1 of 4, so the progress has to be kept
  // outside the component.
  push('obsidian-import-file-processing', { current: 1, total: 4 });
  await renderTab(<ObsidianImportExport />);
  expect(screen.getByRole('progressbar').getAttribute('aria-valuenow')).toBe('25');
  // A click during the import must not start a second one, so the count of requests stays at 1.
  await act(async () => screen.getByText('导入中...').click());
  expect(core.asked('data:import-obsidian-vault')).toHaveLength(1);

  const errors = [{ context: '/a.md', message: '磁盘已满' }];
  push('obsidian-import-completed', { successCount: 3, errorCount: 1, warnings: [{}, {}], errors });
  expect(screen.getByRole('alert').textContent).toBe(
    '导入完成！成功：3 个，失败：1 个/a.md：磁盘已满警告：2 个',
  );
  // The completion event has already brought the result; the button stops being busy once the
  // request itself has ended too.
  await act(async () => finish());
  expect(screen.queryByText('导入中...')).toBeNull();
  expect(listeners.size).toBe(0);
});
