import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { removeFolder } from '../../support/cleanUp';
import { CALDAV_LOGIN, OtherCalendarProgram, startCalDAVServer } from '../../support/peers/caldavServer';
import { startFaultyProxy } from '../../support/peers/faultyProxy';
import { startProgram } from '../../support/program';
import { openSettingsTab } from '../../support/screens/settings';
import { type SyncDevice, startSyncDevice } from '../../support/screens/syncDevice';

it("takes todos to a real calendar server, and another program's item there and back", async () => {
  const { serverUrl } = await startCalDAVServer();
  const calendarUrl = `${serverUrl}me/todo/`;
  const other = await OtherCalendarProgram.makeCalendar(calendarUrl);
  const alarm = ['BEGIN:VALARM', 'ACTION:DISPLAY', 'TRIGGER:-PT15M', 'END:VALARM'];
  await other.writeTodo('their-name', 'UID:theirs', 'SUMMARY:浇花', ...alarm);

  const { page } = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  const ask = (...request: unknown[]) => page.evaluate(`appBridge.invoke(...${JSON.stringify(request)})`);
  const list = page.locator('aside');
  await page.locator('[data-tour="todo"]').waitFor();
  await ask('todo:create', { content: '买菜' });

  const panel = await openSettingsTab(page, '云同步');
  const press = (name: string) => panel.getByRole('button', { name }).click();
  await panel.getByRole('combobox', { name: '待办同步服务' }).click();
  await page.getByRole('option', { name: 'CalDAV' }).click();
  // Without an account the switch leads to the service's page.
  await panel.getByRole('switch', { name: '待办参与同步' }).click();
  await panel.getByLabel('CalDAV 服务器地址').fill(serverUrl);
  await panel.getByLabel('用户名').fill(CALDAV_LOGIN.username);
  await panel.getByLabel('密码/应用专用密码').fill(CALDAV_LOGIN.password);
  await press('测试连接');
  // The connection test offers the calendars it found, each as a button; this one is picked by its
  // address.
  await press(calendarUrl);
  await panel.getByRole('switch', { name: '启用日历同步' }).click();
  await press('立即同步');
  await panel.getByText('同步完成！上传: 1, 下载: 2').waitFor();
  expect(await other.read()).toContain('SUMMARY:买菜');
  await page.locator('[data-tour="todo"]').click();
  await list.getByText('浇花').waitFor();

  await page.evaluate(
    `appBridge.todos.search('浇花').then(({ data }) => appBridge.todos.toggleComplete(data[0].id))`,
  );
  await other.writeTodo('later', 'UID:later', 'SUMMARY:修灯');
  await ask('caldav:sync');
  await list.getByText('修灯').waitFor();
  // Read under the name the other client gave it: the completion has to land in that same item,
  // beside the alarm.
  expect(await other.read('their-name')).toEqual(expect.arrayContaining(['STATUS:COMPLETED', ...alarm]));
  // Without authorisation the call must resolve to an error result and not reject.
  expect(await ask('google-calendar:sync')).toEqual({ success: false, error: '未授权,请先完成 OAuth 授权' });
});

it('sends at the end of the program and fetches at its start, and waits for no server that is silent', async () => {
  const server = await startCalDAVServer();
  const proxy = await startFaultyProxy(server.serverUrl);
  const calendarUrl = `${proxy.baseUrl}me/todo/`;
  await OtherCalendarProgram.makeCalendar(calendarUrl);
  const folders = ['a', 'b'].map((name) => mkdtempSync(path.join(tmpdir(), `zezar-data-${name}-`)));
  onTestFinished(async () => void (await Promise.all(folders.map(removeFolder))));
  const start = (index: number) => startSyncDevice({ userDataFolder: folders[index] });
  const titles = async (device: SyncDevice) => JSON.stringify(await device.ask('todos.getAll', {}));
  // Closing from a timer lets the evaluate call return before its page goes away. The close event
  // is awaited from before that, so it cannot be missed.
  const quit = async ({ program: { page } }: SyncDevice) => {
    const closed = page.waitForEvent('close');
    await page.evaluate('setTimeout(() => appBridge.window.close())');
    await closed;
  };

  const way = { enabled: true, syncInterval: '30', syncDirection: 'bidirectional' };
  const account = { serverUrl: proxy.baseUrl, calendarUrl, ...CALDAV_LOGIN, ...way };
  for (const [index, content] of ['买菜', '浇花'].entries()) {
    const device = await start(index);
    // Otherwise closing the window might leave the program running in the tray, and its exit code
    // would never come.
    await device.ask('settings.set', 'close_to_tray', false);
    await device.ask('invoke', 'caldav:save-config', account);
    await device.ask('todos.create', { content });
    await quit(device);
    // Waiting for the exit makes sure that the sending at the end is over before the next device
    // starts.
    expect(await device.program.exitCode).toBe(0);
  }
  const again = await start(0);
  await expect.poll(() => titles(again)).toContain('浇花');

  await again.ask('todos.create', { content: '没发完的' });
  proxy.fail({ times: Number.POSITIVE_INFINITY }, 'hang');
  // Requests beyond this count show that the program did try to send while quitting.
  const asked = proxy.requests.length;
  await quit(again);
  await expect.poll(() => proxy.requests.length).toBeGreaterThan(asked);
  // Started before the exit of the earlier run is awaited, and with the proxy still hanging, so
  // neither the ending nor the start may wait for an answer.
  const last = await start(0);
  expect(await again.program.exitCode).toBe(0);
  proxy.reset();
  await quit(last);
  expect(await last.program.exitCode).toBe(0);
  const other = await start(1);
  await expect.poll(() => titles(other)).toContain('没发完的');
});
