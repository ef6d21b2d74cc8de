/*
 * Tests the ingress service over real HTTP on 127.0.0.1. `start` gives a test a running service
 * with one issued token, a clock that moves only when the test moves it, and `ask`, which sends a
 * request and returns status, headers and parsed body. The service is stopped when the test has
 * finished, not before, so several can run side by side within one test.
 */
import { createHash, createHmac } from 'node:crypto';
import { once } from 'node:events';
import { request } from 'node:http';
import { json } from 'node:stream/consumers';
import { expect, it, onTestFinished } from 'vitest';
import { findFreePort } from '../../../../tests/support/freePort';
import { PluginStorageDAO } from '../../../dao/PluginStorageDAO';
import { useTestDatabase } from '../../../dao/testDatabase';
import { type IngressHandler, IngressService } from './IngressService';

/**
 * The exact list of clients expected further down holds only if no clients of earlier tests are
 * left in this storage.
 */
const manager = useTestDatabase();
const storage = new PluginStorageDAO(manager);
/**
 * Three outcomes of a handler: a value is handed to the caller, an object with `error` becomes a
 * 400, and a rejection becomes a 500.
 */
const HANDLERS: Record<string, IngressHandler> = {
  echo: async (payload, { client }) => ({ payload, from: client.name }),
  refuse: async () => ({ error: '不行' }),
  crash: () => Promise.reject(new Error('超时')),
};

async function start(ports?: number[]) {
  const clock = { now: 1_000_000 };
  const ingress = new IngressService({
    version: '1.0.0',
    resolveHandler: (kind) => HANDLERS[kind] ?? null,
    storage,
    ports: ports ?? [await findFreePort()],
    // Reads the clock at each call, so a test can let time pass after the start.
    now: () => clock.now,
  });
  const port = await ingress.start();
  onTestFinished(() => ingress.stop());
  const { token, clientId } = ingress.issueToken();
  // `line` is method and path, as in "GET /v1/ping". Headers given here replace the default ones,
  // so an empty `authorization` stands for a caller without a token.
  const ask = async (line: string, headers: object = {}, body = '') => {
    const [method, path] = line.split(' ');
    const sent = request({
      host: '127.0.0.1',
      port,
      method,
      path,
      headers: { authorization: `Bearer ${token}`, ...headers },
    });
    // The server may cut the connection while a large body is still being sent. Such an error can
    // come after the response, when `once` no longer listens, and would go unhandled without this
    // listener.
    const [answer] = await once(
      sent.end(body).on('error', () => {}),
      'response',
    );
    return { status: answer.statusCode, headers: answer.headers, body: await json(answer).catch(() => null) };
  };
  return { ingress, clock, port, token, clientId, ask };
}

// Some rows fix the order of the checks: with both origin and host wrong, the origin is reported,
// and an unknown path without a valid token gets 401, not 404. Kinds in capitals don't match a
// route, while a POST to "ping" is taken for a kind without a handler.
it.each([
  ['OPTIONS /v1/echo', { origin: 'https://example.com' }, 403, 'FORBIDDEN_ORIGIN'],
  ['GET /v1/ping', { origin: 'null', host: 'example.com' }, 403, 'FORBIDDEN_ORIGIN'],
  ['GET /v1/ping', { host: 'localhost.example.com' }, 403, 'FORBIDDEN_HOST'],
  ['POST /mcp', { authorization: `Bearer ${'0'.repeat(64)}` }, 401, 'UNAUTHORIZED'],
  ['GET /nothing', { authorization: '' }, 401, 'UNAUTHORIZED'],
  ['POST /v1/Echo', {}, 404, 'NOT_FOUND'],
  ['GET /v1/pair', {}, 404, 'NOT_FOUND'],
  ['POST /v1/ping', {}, 503, 'NO_HANDLER'],
  ['POST /v1/refuse', {}, 400, 'HANDLER_ERROR'],
  ['POST /v1/crash', {}, 500, 'ERROR'],
])('refuses %s with %o', async (line, headers, status, code) => {
  expect(await (await start()).ask(line, headers)).toMatchObject({ status, body: { code } });
});

it('hands bodies on, and answers those that it cannot take', async () => {
  const { ask } = await start();
  const origin = 'moz-extension://a-b';
  const allowed = { 'access-control-allow-origin': origin };
  // A preflight is answered without a token, since browsers send none with it.
  expect(await ask('OPTIONS /x', { origin, authorization: '' })).toMatchObject({
    status: 204,
    headers: allowed,
  });
  expect(await ask('POST /v1/echo?x', { origin })).toMatchObject({
    headers: allowed,
    body: { payload: {}, from: 'MCP 客户端' },
  });
  expect((await ask('POST /v1/echo', {}, '{')).body).toMatchObject({ code: 'BAD_JSON' });
  // 40 << 20 is 41,943,040 bytes, twice what the server accepts.
  const huge = ' '.repeat(40 << 20);
  expect(await ask('POST /v1/echo', {}, huge)).toMatchObject({ status: 413, body: { code: 'TOO_LARGE' } });
  // Without a token the answer is 401 even for this body, so the token is checked before the size
  // matters.
  expect(await ask('POST /v1/echo', { authorization: '' }, huge)).toMatchObject({ status: 401 });
});

it('pairs once with a fresh code, and allows five attempts a minute', async () => {
  const { ingress, clock, ask } = await start();
  const pair = async (code: string) => (await ask('POST /v1/pair', {}, JSON.stringify({ code }))).body;
  const { code } = ingress.createPairingCode();
  // Five wrong codes use up the minute, so even the right one is then turned away. One minute
  // later it still works, being valid for five, and spaces around it don't count.
  for (let attempt = 0; attempt < 5; attempt++) expect(await pair('x')).toMatchObject({ code: 'BAD_CODE' });
  expect(await pair(code)).toMatchObject({ code: 'RATE_LIMITED' });
  clock.now += 60_000;
  expect(await pair(` ${code} `)).toHaveProperty('token');
  expect(await pair(code)).toMatchObject({ code: 'NO_PAIRING' });
  const late = ingress.createPairingCode();
  // One millisecond beyond the five minutes that a code lasts.
  clock.now += 300_001;
  expect(await pair(late.code)).toMatchObject({ code: 'NO_PAIRING' });
});

it('keeps no token, and forgets a revoked client', async () => {
  const { ingress, token, clientId, ask } = await start();
  expect((await ask('GET /v1/ping')).body).toMatchObject({ app: 'Zezar', paired: true });
  expect(storage.get('__ingress', 'clients')).not.toContain(token);
  expect(ingress.listClients()).toEqual([
    { id: clientId, name: 'MCP 客户端', createdAt: 1e6, lastUsedAt: 1e6 },
  ]);
  expect(ingress.revokeClient(clientId)).toBe(true);
  expect((await ask('GET /v1/ping')).body).toMatchObject({ paired: false });
});

it('proves to know a token, for its own port only, and gives out codes for that port', async () => {
  const { ingress, port, token, ask } = await start();
  const question = '0123456789abcdef'.repeat(2);
  // The server keeps only this hash, so the hash, as hex text, is the key of the proof. A caller
  // who has the token can work it out alone.
  const key = createHash('sha256').update(token).digest('hex');
  const proof = createHmac('sha256', key).update(`${port} ${question}`).digest('hex');
  const answer = await ask(`GET /v1/ping?question=${question}`, { authorization: '' });
  expect(answer.body).toMatchObject({ paired: false, proofs: expect.arrayContaining([proof]) });
  expect(JSON.stringify(answer.body)).not.toContain(key);
  // Proofs are given only to a caller who asks a question.
  expect((await ask('GET /v1/ping')).body).not.toHaveProperty('proofs');

  const codes = Array.from({ length: 20 }, () => ingress.createPairingCode().code);
  // A code tells the port's remainder by five: for port 43017 that is 2, so codes end in 2 or 7.
  // Comparing the filtered list with the whole one shows any code that breaks this.
  expect(codes.filter((code) => /^\d{6}$/.test(code) && Number(code) % 5 === Number(port) % 5)).toEqual(
    codes,
  );
});

it('takes the next port, and stays off when there is none', async () => {
  const ports = [await findFreePort(), await findFreePort()];
  // The first service still holds the first port when the second starts, which therefore moves on
  // to the next. The third finds both taken.
  expect([(await start(ports)).port, (await start(ports)).port]).toEqual(ports);
  expect((await start(ports)).ingress.status()).toMatchObject({ running: false, port: null });
});
