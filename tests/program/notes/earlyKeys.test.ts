import { setTimeout as sleep } from 'node:timers/promises';
import { expect, it } from 'vitest';
import { type Program, startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';
import { waitForBridge } from '../../support/waitForBridge';

async function readContents({ page }: Program): Promise<readonly string[]> {
  const answer = (await page.evaluate('appBridge.notes.getAll({ limit: 1000 })')) as {
    readonly data: { readonly notes: readonly { readonly content: string }[] };
  };
  return answer.data.notes.map(({ content }) => content.trim());
}

const type = (text: string) => ['type', '--args', 1, '--delay', 50, text];

it('takes what is typed right after a key for what the key opens, also while the core hears nothing', async () => {
  const program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  const { page, pid, xdotool } = program;
  await waitForBridge(page);
  await page.getByRole('button', { name: '新建', exact: true }).click();
  await page.locator(RICH_TEXT).click();
  await page.keyboard.type('former');
  await expect.poll(() => readContents(program)).toContain('former');
  await xdotool('key', 'ctrl+a');

  const whileCoreStands = async (...keys: (string | number)[]) => {
    process.kill(Number(pid), 'SIGSTOP');
    try {
      await xdotool(...keys);
      await sleep(300); // for the page
    } finally {
      process.kill(Number(pid), 'SIGCONT');
    }
  };
  await whileCoreStands('key', 'ctrl+n', ...type('first'), 'key', 'ctrl+n', ...type('second'));
  await expect
    .poll(() => readContents(program))
    .toEqual(expect.arrayContaining(['former', 'first', 'second']));

  await whileCoreStands('key', 'ctrl+a', 'ctrl+t', ...type('todo'));
  await expect.poll(() => page.getByRole('dialog').locator(':focus').inputValue()).toBe('todo');
  expect(await readContents(program)).toContain('second');
  await program.stop();
});
