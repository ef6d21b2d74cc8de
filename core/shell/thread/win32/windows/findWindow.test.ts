/*
 * Runs findWindow against a jsdom page whose title is swapped for a token and must come back, once
 * with the title there from the start and once with it arriving while the token stands.
 */
import { JSDOM } from 'jsdom';
import { expect, it } from 'vitest';
import type { ProtocolSession } from '../../browser/ProtocolSession';
import { findWindow } from './findWindow';

it.each([
  ['has loaded', '<title>Own</title>', ''],
  ['has only begun to load', '', '<title>Own</title>'],
])('leaves a page its title that %s', async (_state, start, rest) => {
  const { document } = new JSDOM(start).window;
  const run = (expression: string): unknown => new Function('document', `return ${expression}`)(document);
  const session: ProtocolSession = {
    async send<Answer>(_method: string, params: object = {}) {
      const { expression } = { expression: '', ...params };
      return { result: { value: run(expression) } } as Answer;
    },
    on: () => () => {},
  };
  let isLoading = true;
  const system = {
    listWindows: () => [7],
    getTitle() {
      // In the second case the page's own title element lands behind the token's, so removing the
      // first one brings `Own` back.
      if (isLoading) run(`document.head.insertAdjacentHTML('beforeend', ${JSON.stringify(rest)})`);
      isLoading = false;
      return String(run('document.title'));
    },
  };
  expect(await findWindow(system, 1, session, 'token')).toBe(7);
  expect(run('document.title')).toBe('Own');
});
