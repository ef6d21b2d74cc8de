import { once } from 'node:events';
import { createServer } from 'node:http';
import { expect, it, onTestFinished, vi } from 'vitest';
import { findFreePort } from '../../../../tests/support/freePort';
import { useTestPages } from '../../../ipc/testPages';
import { isRetriableError } from './errors';
import { sendRequest } from './sendRequest';

useTestPages(() => {});

it('gives up a reply that never ends, though data keeps coming', async () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  const server = createServer((_request, response) => {
    const drip = setInterval(() => {
      response.write('.');
      vi.advanceTimersByTime(5 * 60_000);
    }, 5);
    response.on('close', () => clearInterval(drip));
  });
  const port = await findFreePort();
  await once(server.listen(port, '127.0.0.1'), 'listening');
  onTestFinished(() => {
    server.close().closeAllConnections();
    vi.useRealTimers();
  });

  const account = { baseUrl: `http://127.0.0.1:${port}`, username: 'me', password: 'secret' };
  const failure = await sendRequest(account, { method: 'GET', path: '/a' }, 30_000).catch((error) => error);
  expect(failure).toMatchObject({ message: expect.stringContaining('没有结束') });
  expect(isRetriableError(failure)).toBe(false);
});
