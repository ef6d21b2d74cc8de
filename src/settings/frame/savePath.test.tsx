/*
 * Tests the settings' save path through the General tab and, for two keys, on the page model
 * alone. A fake core answers for the database: reads succeed, plain writes wait until the test
 * refuses them, and the start with the system is refused at once. This lets a test look at the
 * screen between a change and its failure. The stored settings can be replaced during a test,
 * since the fake reads the variable anew at each request.
 */
import { act, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import type { SettingValues } from '../../../common/types/system/setting';
import { startFakeCore } from '../../api/fakeCore';
import { setLanguage } from '../../i18n/translate';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { ErrorProvider } from '../../ui/notify/ErrorProvider';
import { GeneralTab } from '../general/GeneralTab';
import { SettingsPageModel } from './SettingsPageModel';
import { SettingsPageProvider } from './SettingsPageProvider';

let stored: SettingValues;
/**
 * Set by each plain write, so it may be called once a save has begun, and it ends the latest one.
 */
let refuse: () => void;

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  setLanguage('zh-CN');
  useStore.setState({ language: 'zh-CN', appDistribution: 'direct', primaryColor: '#111111', userName: '' });
  // The text 'false' must be read as a boolean, as a plain truth test would take it for true.
  stored = { language: 'zh-CN', close_to_tray: 'false', hiddenMode: true, userName: '小林' };
  startFakeCore({
    'setting:get-all': () => ({ success: true, data: stored }),
    'setting:set': () =>
      new Promise((resolve) => {
        refuse = () => resolve({ success: false, error: '磁盘已满' });
      }),
    'setting:set-auto-launch': () => ({ success: false, error: '没有权限' }),
    'system:get-platform': () => 'linux',
    'system:get-abilities': () => ({
      frameless: true,
      opacity: true,
      clickThrough: true,
      contentProtection: false,
    }),
  });
});

async function openGeneral() {
  renderInPage(
    <ErrorProvider>
      <SettingsPageProvider>
        <GeneralTab />
      </SettingsPageProvider>
    </ErrorProvider>,
  );
  // Before loading, the page assumes that closing goes to the tray. The pressed quit button
  // therefore shows that the stored 'false' has arrived.
  await screen.findByRole('button', { name: '退出 Zezar', pressed: true });
}

const switchOf = (name: string) => screen.getByRole<HTMLInputElement>('switch', { name });

// The language is switched before the write, so the English text is there while the write still
// waits. The refusal then brings both the notice with its reason and the general error.
it('changes the texts before the write, and takes texts and control back when that fails', async () => {
  await openGeneral();
  await userEvent.click(screen.getByRole('button', { name: 'English' }));
  screen.getByText('Select interface language');
  refuse();
  await screen.findByText('磁盘已满');
  screen.getByText('保存设置失败');
  screen.getByText('选择界面语言');
  screen.getByRole('button', { name: '简体中文', pressed: true });
});

// This setting has a save of its own, which puts a translated text before the core's reason. No
// plain write is made, so nothing has to be refused by hand.
it('says why the program cannot start with the system', async () => {
  await openGeneral();
  await userEvent.click(switchOf('开机自启'));
  await screen.findByText('设置开机自启失败: 没有权限');
  expect(switchOf('开机自启').checked).toBe(false);
});

// The event makes the page load again. Hidden mode is stored as true, yet its switch is off and
// disabled because the system reports no content protection.
it('shows what the assistant has changed, but never that the windows are hidden', async () => {
  await openGeneral();
  stored = { ...stored, close_to_tray: true };
  act(() => void window.dispatchEvent(new Event('zezar:settings-updated')));
  await screen.findByRole('button', { name: '隐藏到托盘', pressed: true });
  expect(switchOf('隐藏模式')).toMatchObject({ checked: false, disabled: true });
});

it('leaves starting and updating to the system in a copy from the store', async () => {
  useStore.setState({ appDistribution: 'microsoft-store' });
  await openGeneral();
  screen.getByRole('button', { name: '打开设置' });
  expect(screen.queryByRole('switch', { name: /开机自启|检查更新/ })).toBeNull();
});

// The stored name 小林 differs from the store's empty one, so the first case shows that the value
// goes back to the database's. No colour is stored, so the second goes back to the one the page
// took from the store when it was made.
it.each([
  ['userName', 'userName', '小林'],
  ['customThemeColor', 'primaryColor', '#111111'],
] as const)('%s, shown before its save, returns to what is stored', async (key, field, before) => {
  const page = new SettingsPageModel(() => {});
  await page.loadSettings();
  page.setLocalValue(key, '#222222');
  useStore.setState({ [field]: '#222222' });
  // The save runs without a pause as far as the write, so it can be refused right after this call
  // and awaited later.
  const saving = page.saveSetting(key, '#222222');
  refuse();
  expect(await saving).toBe(false);
  expect(useStore.getState()[field]).toBe(before);
  expect(page.state.getState().values[key]).toBe(before);
});
