/*
 * Runs the settings tools through `call` against the services of the test harness. Reading is
 * checked for each place a value can come from, updating for the described changes it hands back
 * and for its refusals, which arrive as an answer and not as an exception. Hidden mode depends on
 * what the shell reports about windows, so one test replaces that report for its own duration.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { getShell } from '../../../../shell';
import { useToolServices } from '../testTools';

const { call, settingDAO } = useToolServices();
const change = (key: string, value: unknown) => ({ key, value });

test('values come from the page, the database or the default', async () => {
  settingDAO.set('noteHistoryLimit', 7, 'number');
  settingDAO.delete('close_to_tray');
  // The stored 7 wins over the page's 1, the deleted close_to_tray falls back to its default, and
  // editorMode, which the page didn't send, is null.
  const values = { theme: 'dark', editorMode: null, noteHistoryLimit: 7, close_to_tray: true };
  expect(await call('get_settings', {}, { appSettings: { theme: 'dark', noteHistoryLimit: 1 } })).toEqual({
    settings: expect.arrayContaining(
      Object.entries(values).map(([key, value]) => expect.objectContaining({ key, value })),
    ),
  });
});

test('a change is checked and described, and left for the page to apply', async () => {
  const before = settingDAO.get('noteHistoryIntervalSeconds');
  const changes = [
    change('theme', 'dark'),
    change('hiddenMode', false),
    change('noteHistoryIntervalSeconds', 30),
  ];
  expect(await call('update_settings', { changes: changes.map((one) => ({ ...one, why: '' })) })).toEqual({
    success: true,
    settingsChanges: changes,
    message: '主题 → 深色；隐藏模式 → 关闭；快照最小间隔（秒） → 30',
  });
  expect(settingDAO.get('noteHistoryIntervalSeconds')).toEqual(before);
});

test('hidden mode is on only where the system can hide windows', async () => {
  settingDAO.set('hiddenMode', true, 'boolean');
  const reading = (value: boolean) => ({
    settings: expect.arrayContaining([expect.objectContaining({ key: 'hiddenMode', value })]),
  });
  expect(await call('get_settings')).toEqual(reading(false));

  const abilities = { frameless: true, opacity: true, clickThrough: true, contentProtection: true };
  const asked = vi.spyOn(getShell().windows, 'getAbilities').mockResolvedValue(abilities);
  // Restored even where an expectation fails, or the refusal of hiddenMode further down would meet
  // a system that can hide windows.
  onTestFinished(() => asked.mockRestore());
  expect(await call('get_settings')).toEqual(reading(true));
  expect(await call('update_settings', { changes: [change('hiddenMode', true)] })).toMatchObject({
    success: true,
  });
});

// 'toString' is a name that objects inherit, so a lookup among a setting's options mustn't take it
// for one. The interval is refused on either side of its range, as a fraction and as text: '60'
// isn't converted.
test.each<unknown[]>([
  ['theme', '一次请修改 1–10 项设置'],
  [Array(11).fill(change('theme', 'dark')), '一次请修改 1–10 项设置'],
  [[change('theme', 'dark'), change('theme', 'light')], '不支持或重复的设置：theme'],
  [[change('ai_api_url', 'https://elsewhere.example')], '不支持或重复的设置：ai_api_url'],
  [[change('theme', 'toString')], '主题的值不合法'],
  [[change('christmasMode', 'true')], '圣诞模式的值不合法'],
  ...[29, 3601, 60.5, '60'].map((value) => [
    [change('noteHistoryIntervalSeconds', value)],
    '快照最小间隔（秒）的值不合法',
  ]),
  [[change('hiddenMode', true)], expect.stringContaining('无法开启隐藏模式')],
])('refusal %#', async (changes, error) => {
  expect(await call('update_settings', { changes })).toEqual({ success: false, error });
});
