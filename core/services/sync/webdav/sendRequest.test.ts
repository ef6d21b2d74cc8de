/*
 * Sends real requests to small local servers that answer badly, and checks which replies are
 * refused and with what message. Each test passes `serve` its own way to answer and gets back an
 * account that points at that server.
 */
import { once } from 'node:events';
import { createServer, type RequestListener } from 'node:http';
import { expect, it, onTestFinished, vi } from 'vitest';
import { findFreePort } from '../../../../tests/support/freePort';
import { useTestPages } from '../../../ipc/testPages';
import { isRetriableError } from './errors';
import { sendRequest } from './sendRequest';

useTestPages(() => {});

async function serve(answer: RequestListener) {
  const server = createServer(answer);
  const port = await findFreePort();
  await once(server.listen(port, '127.0.0.1'), 'listening');
  // Closing alone lets open connections run on, such as that of a reply that never ends.
  onTestFinished(() => void server.close().closeAllConnections());
  return { baseUrl: `http://127.0.0.1:${port}`, username: 'me', password: 'secret' };
}

// Digest alone means that this kind of login can't work. Where Basic is offered too, the name or
// password must be wrong.
it.each([
  ['Digest realm="dav"', /只接受 Digest 登录/],
  ['Digest realm="dav", Basic realm="dav"', /用户名或密码错误/],
])('tells what a refused login means where the server offers %s', async (offer, message) => {
  const account = await serve((_, response) => response.writeHead(401, { 'WWW-Authenticate': offer }).end());
  await expect(sendRequest(account, { method: 'GET', path: '/a' }, 30_000)).rejects.toThrow(message);
});

it('gives up a reply that never ends, though data keeps coming', async () => {
  // Only `performance` is faked, so the interval and the network run in real time.
  vi.useFakeTimers({ toFake: ['performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const account = await serve((_request, response) => {
    const drip = setInterval(() => {
      response.write('.');
      // Each drip makes five minutes pass on the faked clock, so the reply grows old within
      // milliseconds although it is never silent for long.
      vi.advanceTimersByTime(5 * 60_000);
    }, 5);
    response.on('close', () => clearInterval(drip));
  });
  const failure = await sendRequest(account, { method: 'GET', path: '/a' }, 30_000).catch((error) => error);
  expect(failure).toMatchObject({ message: expect.stringContaining('没有结束') });
  // `Connection` repeats only retriable failures, so this one is not sent again.
  expect(isRetriableError(failure)).toBe(false);
});

it('takes a redirect to another host for no success, and shows it no password', async () => {
  const logins: (string | undefined)[] = [];
  const stranger = await serve(({ headers }, response) => {
    logins.push(headers.authorization);
    response.writeHead(207).end('found');
  });
  // The same machine under another name counts as another host.
  const location = stranger.baseUrl.replace('127.0.0.1', 'localhost');
  const account = await serve((_, response) => response.writeHead(307, { location }).end());
  const ask = (method: 'GET' | 'PROPFIND' | 'PUT') => sendRequest(account, { method, path: '/a' }, 30_000);
  // The stranger would answer 207, which must not pass for the success of either method.
  for (const method of ['PROPFIND', 'PUT'] as const)
    await expect(ask(method)).rejects.toThrow('另一台服务器');
  expect(String((await ask('GET')).body)).toBe('found');
  // One entry means that only the GET reached the stranger, and `undefined` that it carried no
  // login.
  expect(logins).toEqual([undefined]);
});

it('takes the login page of a network for no answer', async () => {
  // The status is 200, so only the body shows that the answer isn't the WebDAV server's.
  const account = await serve((_, response) => response.end('<!DOCTYPE html><title>Wi-Fi</title>'));
  await expect(sendRequest(account, { method: 'PUT', path: '/a' }, 30_000)).rejects.toThrow('网页');
});
