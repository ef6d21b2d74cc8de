/*
 * Draws the whole settings panel over a made-up core and checks it through what the user sees and
 * what the core was asked. The tests start from one STATUS and change only the fields they are
 * about.
 */
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { ClipperStatus } from '../../common/types/plugins/ingress';
import { startFakeCore } from '../api/fakeCore';
import { renderInPage } from '../theme/renderInPage';
import { ClipperSettingsPanel } from './ClipperSettingsPanel';

const STATUS: ClipperStatus = {
  extensionDir: '/zezar-clipper',
  running: true,
  port: 47831,
  pairing: null,
  clients: [],
  pluginEnabled: true,
  settings: { defaultTags: [], aiSummary: false, aiTags: false, createTodo: false },
};

/**
 * The code expires six seconds after it is created. The act waits until the first answers have
 * been drawn.
 */
async function showPanel(status: ClipperStatus) {
  const core = startFakeCore({
    'clipper:status': () => ({ success: true, data: status }),
    'clipper:list-browsers': () => ({ success: true, data: [] }),
    'clipper:create-pairing-code': () => ({
      success: true,
      data: { code: '123456', expiresAt: Date.now() + 6000 },
    }),
    'plugin-store:list-installed': () => [],
  });
  await act(async () => renderInPage(<ClipperSettingsPanel />));
  return core;
}

it('asks the core again only while a code shows', async () => {
  // The fake clock must stand before the panel is drawn, since it drives Date.now as well as the
  // interval.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  // A paired client keeps the install guide folded, so its own '生成配对码' button is absent and the
  // click below finds just one.
  const core = await showPanel({
    ...STATUS,
    clients: [{ id: 'a', name: 'Edge', createdAt: 1, lastUsedAt: null }],
  });
  await pass(10_000);
  expect(core.asked('clipper:status')).toHaveLength(1);

  await act(async () => fireEvent.click(screen.getByText('生成配对码')));
  await pass(2000);
  screen.getByText('4 秒后失效');
  await pass(4000);
  expect(screen.queryByText('123456')).toBeNull();
  await pass(10_000);
  // One request on opening, then one each at 2, 4 and 6 seconds. The tick at 6 reaches the expiry
  // and ends the asking.
  expect(core.asked('clipper:status')).toHaveLength(4);
});

it('offers no code while the receiver is off', async () => {
  await showPanel({ ...STATUS, running: false, port: null });
  screen.getByText('未启动：端口 47831–47835 可能都被占用');
  // With no client the guide is open, so there are two buttons: one in its last step, one in the
  // pairing section.
  expect(screen.getAllByText<HTMLButtonElement>('生成配对码').map(({ disabled }) => disabled)).toEqual([
    true,
    true,
  ]);
});

it('keeps a default tag that is still being typed when the settings are left', async () => {
  const core = await showPanel(STATUS);
  fireEvent.change(screen.getByLabelText('添加标签'), { target: { value: '稍后读' } });
  // Unmounts the panel without Enter having been pressed, so the save can only come from leaving.
  cleanup();
  expect(core.asked('clipper:save-settings')).toEqual([[{ defaultTags: '稍后读' }]]);
});
