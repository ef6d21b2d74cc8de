import { expect, it } from 'vitest';
import { CALDAV_LOGIN, OtherCalendarProgram, startCalDAVServer } from '../support/caldavServer';
import { startProgram } from '../support/program';

it("takes todos to a real calendar server, and another program's item there and back", async () => {
  const { serverUrl } = await startCalDAVServer();
  const calendarUrl = `${serverUrl}me/todo/`;
  const other = await OtherCalendarProgram.makeCalendar(calendarUrl);
  // An alarm in the foreign item. It must come back unchanged after the item was completed and
  // written here, so lines of others may not be lost on the way.
  const alarm = ['BEGIN:VALARM', 'ACTION:DISPLAY', 'TRIGGER:-PT15M', 'END:VALARM'];
  await other.writeTodo('their-name', 'UID:theirs', 'SUMMARY:浇花', ...alarm);

  const { page } = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  const ask = (...request: unknown[]) => page.evaluate(`appBridge.invoke(...${JSON.stringify(request)})`);
  const list = page.locator('aside');
  await page.locator('[data-tour="todo"]').click();
  await ask('todo:create', { content: '买菜' });
  await ask('caldav:save-config', { enabled: true, serverUrl, calendarUrl, ...CALDAV_LOGIN });

  expect(await ask('caldav:sync')).toMatchObject({ data: { localToRemote: 1, remoteToLocal: 2 } });
  expect(await other.read()).toContain('SUMMARY:买菜');
  await list.getByText('浇花').waitFor();

  await page.evaluate(
    `appBridge.todos.search('浇花').then(({ data }) => appBridge.todos.toggleComplete(data[0].id))`,
  );
  await ask('caldav:sync');
  expect(await other.read('their-name')).toEqual(expect.arrayContaining(['STATUS:COMPLETED', ...alarm]));
  // Without authorization the request is answered with an error and does not throw.
  expect(await ask('google-calendar:sync')).toEqual({ success: false, error: '未授权,请先完成 OAuth 授权' });
});
