/*
 * Runs the page against a fake core that leaves each QR request open until a test answers it by
 * its number, so answers can come late or out of order. Fake timers drive the countdown. Each test
 * starts with the options loaded and request 0 open, because the account is available and wished
 * for by default.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ConnectOptions } from '../../../common/types/sync/phoneConnect';
import { startFakeCore } from '../../api/fakeCore';
import { renderInPage } from '../../theme/renderInPage';
import { PhoneConnectSettings } from './PhoneConnectSettings';

/**
 * Even with 0 ms the async advance lets settled promises run their callbacks, and act lets React
 * render what they changed.
 */
const pass = (ms = 0) => act(() => vi.advanceTimersByTimeAsync(ms));
const shownCode = () => screen.queryByAltText('二维码')?.getAttribute('src');

let options: ConnectOptions;
let deliveries: ((qr: string) => void)[];

async function deliver(request: number, qr: string) {
  deliveries[request]?.(qr);
  await pass();
}

beforeEach(async () => {
  vi.useFakeTimers();
  deliveries = [];
  options = {
    sync: { available: true, username: 'me', baseUrl: '' },
    ai: { available: true, label: 'DeepSeek' },
    stt: { available: false, reason: '还没填' },
  };
  startFakeCore({
    'sync:connect-options': () => ({ success: true, data: options }),
    'sync:connect-qr': () =>
      new Promise((resolve) => {
        deliveries.push((qr) => resolve({ success: true, data: { qr, included: [], skipped: {} } }));
      }),
  });
  renderInPage(<PhoneConnectSettings />);
  await pass();
});
afterEach(() => vi.useRealTimers());

it('shows the code for a minute after each click', async () => {
  await deliver(0, 'account');
  // The second round proves that a click starts again at 60 with the same image, without another
  // request.
  for (let round = 0; round < 2; round++) {
    fireEvent.click(screen.getByText('点击显示二维码'));
    screen.getByText('60 秒后自动隐藏');
    await pass(59_000);
    screen.getByText('1 秒后自动隐藏');
    await pass(1000);
  }
  screen.getByText('点击显示二维码');
});

it('hides the code at every change, and drops one that comes late', async () => {
  await deliver(0, 'account');
  fireEvent.click(screen.getByText('点击显示二维码'));
  fireEvent.click(screen.getByText('AI 设置'));
  screen.getByText('正在生成…');
  fireEvent.click(screen.getByText('AI 设置'));
  // Request 0 was for the account, 1 for the account with AI, 2 for the account again. Answering 2
  // before 1 makes the outdated code arrive last, and it must not replace the current one.
  await deliver(2, 'account again');
  await deliver(1, 'with the key');
  expect(shownCode()).toBe('account again');
  screen.getByText('点击显示二维码');
});

it('follows the accounts when the window gets the focus', async () => {
  await deliver(0, 'account');
  // The fake core reads this variable at each request, so the reload on focus gets the new value.
  // The wish for the account stays, but it no longer counts.
  options = { ...options, sync: { available: false, reason: '还没登录同步账号' } };
  fireEvent.focus(window);
  await pass();
  screen.getByText('至少选择一项');
  screen.getByText('去设置云同步');
  expect(shownCode()).toBeUndefined();
});
