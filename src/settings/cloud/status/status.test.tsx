/*
 * Checks the wording of the sync status: rounded times, provider names, advice on errors, and what
 * card and error alert show while sync waits or is paused. The formatters are called directly, the
 * components are rendered and read by their roles.
 */
import { screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { renderInPage } from '../../../theme/renderInPage';
import { testSyncStatus } from '../testSyncStatus';
import { DEFAULT_WEBDAV_URL, serverLabel } from '../webDavProvider';
import { SyncErrorDetail } from './SyncErrorDetail';
import { SyncStatusCard } from './SyncStatusCard';
import { syncErrorAdvice } from './syncErrorAdvice';
import { formatLastSyncTime, formatNextAutoSync } from './syncTimes';

const NOW = 1_800_000_000_000;
/**
 * In seconds, as are the offsets in the table below; they become milliseconds only in the test
 * body.
 */
const [MINUTE, HOUR, DAY] = [60, 3600, 86_400];

afterEach(() => vi.restoreAllMocks());

// Each offset is used both ways. 61 minutes give 1 hour when rounded down and 2 when rounded up;
// 719 hours give 29 days. At exactly 30 days the past turns into a full date, and -5 puts each
// time on the wrong side of now.
it.each([
  [-5, '刚刚', '即将同步'],
  [59, '刚刚', '约 1 分钟后'],
  [59 * MINUTE, '59 分钟前', '约 59 分钟后'],
  [HOUR, '1 小时前', '约 1 小时后'],
  [61 * MINUTE, '1 小时前', '约 2 小时后'],
  [30 * DAY - HOUR, '29 天前', '约 719 小时后'],
  [30 * DAY, new Date(NOW - 30 * DAY * 1000).toLocaleString(), '约 720 小时后'],
])('rounds %i seconds down in the past and up in the future', (seconds, past, future) => {
  // Both formatters read the clock themselves, so it must stand still for the limits to be exact.
  vi.spyOn(Date, 'now').mockReturnValue(NOW);
  expect(formatLastSyncTime(NOW - seconds * 1000)).toBe(past);
  expect(formatNextAutoSync(NOW + seconds * 1000)).toBe(future);
});

// Upper case still matches, a longer name with the same ending doesn't, and text without a scheme
// is no URL and serves as its own label.
it.each([
  [DEFAULT_WEBDAV_URL.toUpperCase(), '坚果云', '账号或应用密码不正确'],
  ['https://notjianguoyun.com:8443/dav', 'notjianguoyun.com:8443', '用户名或密码不正确'],
  ['jianguoyun.com', 'jianguoyun.com', '用户名或密码不正确'],
])('tells the preset provider by its domain: %s', (url, label, title) => {
  expect([serverLabel(url), syncErrorAdvice('auth', url).title]).toEqual([label, title]);
  expect(syncErrorAdvice('unknown', url).title).toBe('同步失败');
});

it('tells until when it waits for a server that counts requests', () => {
  // Built from local parts, so it reads 14:05 in whatever time zone the test runs.
  const waitingUntil = new Date(2027, 0, 1, 14, 5).getTime();
  renderInPage(<SyncStatusCard syncStatus={testSyncStatus({ waitingUntil })} syncing onSyncNow={vi.fn()} />);
  expect(screen.getByRole('status').textContent).toMatch(/正在等待服务器….*14:05 后自动继续/);
});

it('keeps the last error in sight while sync is paused', () => {
  const paused = testSyncStatus({ enabled: false, lastError: '401', lastErrorCategory: 'auth' });
  renderInPage(
    <>
      <SyncStatusCard syncStatus={paused} syncing={false} onSyncNow={vi.fn()} />
      <SyncErrorDetail syncStatus={paused} onRetry={vi.fn()} />
    </>,
  );
  expect(screen.getByRole('status').textContent).toContain('同步已停用');
  expect(screen.getByRole('alert').textContent).toMatch(/账号或应用密码不正确.*详情：401/);
  expect(screen.queryByText('立即同步')).toBeNull();
});
