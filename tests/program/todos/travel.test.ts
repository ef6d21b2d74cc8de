import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { StdioClientTransport } from '@modelcontextprotocol/sdk/client/stdio.js';
import { expect, it, onTestFinished } from 'vitest';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { inProject } from '../../../scripts/paths.mjs';
import { canConfine } from '../../support/confinedBrowser';
import { OwnTimeZone } from '../../support/ownTimeZone';
import { callMcpTool } from '../../support/peers/mcpClient';
import { startProgram } from '../../support/program';

// There it is never the same day.
const EAST = 'Pacific/Kiritimati';
/**
 * UTC-11 against UTC+14 is 25 hours: at 10:30 UTC on the 5th it is 23:30 on the 4th here and 00:30
 * on the 6th there.
 */
const WEST = 'Pacific/Pago_Pago';

it.runIf(canConfine)('takes up the day of the place that the computer has come to', async () => {
  const zone = new OwnTimeZone(EAST);
  const { node } = zone;
  const { page, userDataFolder } = await startProgram({ node });
  const client = new Client({ name: 'test', version: '1' });
  onTestFinished(() => client.close());
  const args = [inProject('dist-core', 'mcp-server', 'mcp-server.js')];
  const env = { ZEZAR_USER_DATA: userDataFolder };
  await client.connect(new StdioClientTransport({ command: node, args, env, stderr: 'ignore' }));

  // Swedish formatting gives year-month-day, the form in which due_date is stored.
  const dayIn = (timeZone: string, daysAhead = 0) =>
    new Intl.DateTimeFormat('sv', { timeZone }).format(Date.now() + daysAhead * 86_400_000);
  const ask = <Data>(member: string, ...values: unknown[]) =>
    page.evaluate<Data>(`appBridge.todos.${member}(...${JSON.stringify(values)}).then(({ data }) => data)`);
  const add = (content: string) =>
    ask<TodoRecord>('create', { content, due_date: dayIn(WEST), repeat_type: 'daily' });
  const [pill, walk] = [await add('Pill'), await add('Walk')];
  expect(await ask('getOverdue')).toHaveLength(2);

  zone.enter(WEST);
  await expect.poll(() => ask('getDueToday')).toHaveLength(2);
  await ask('toggleComplete', pill.id);
  await callMcpTool(client, 'toggle_todo_complete', { id: walk.id });
  const days = (await ask<TodoRecord[]>('getAll')).map(({ due_date, completions }) => [
    due_date,
    completions,
  ]);
  expect(days).toEqual(Array(2).fill([dayIn(WEST, 1), JSON.stringify([dayIn(WEST)])]));
});
