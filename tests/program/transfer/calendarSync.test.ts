import { expect, it } from 'vitest';
import { CALDAV_LOGIN, OtherCalendarProgram, startCalDAVServer } from '../../support/peers/caldavServer';
import { startProgram } from '../../support/program';
import { openSettingsTab } from '../../support/screens/settings';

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
  expect(await other.read('their-name')).toEqual(expect.arrayContaining(['STATUS:COMPLETED', ...alarm]));
  expect(await ask('google-calendar:sync')).toEqual({ success: false, error: '未授权,请先完成 OAuth 授权' });
});
