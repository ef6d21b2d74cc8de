import http from 'node:http';
import type { NetworkInterfaceInfo } from 'node:os';
import { text } from 'node:stream/consumers';
import { gzipSync } from 'node:zlib';
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { listen } from '../../../tests/support/freePort';
import { SystemNetwork } from './Network';

const BOMB_BYTES = 2 ** 27;
const BOMB = gzipSync(Buffer.alloc(BOMB_BYTES));

describe('fetch', () => {
  const asked: string[] = [];
  const proxy = http.createServer((request, response) => {
    asked.push(`${request.method} ${request.url}`);
    response.end('through the proxy');
  });
  proxy.on('connect', (request, socket) => {
    asked.push(`CONNECT ${request.url}`);
    socket.end('HTTP/1.1 502 No\r\n\r\n');
  });
  const target = http.createServer(async (request, response) => {
    if (request.url === '/away') response.writeHead(302, { location: 'http://away.test/' }).end();
    else if (request.url === '/endless') response.write('first');
    else if (request.url === '/odd') response.socket?.end('HTTP/1.1 999 被拒绝\r\n\r\nno');
    else if (request.url === '/bomb') response.writeHead(200, { 'content-encoding': 'gzip' }).end(BOMB);
    else response.end(`${request.headers['content-type']} ${await text(request)}`);
  });
  let proxyAddress = '';
  let targetAddress = '';

  beforeAll(async () => {
    [proxyAddress = '', targetAddress = ''] = await Promise.all([proxy, target].map(listen));
  });
  beforeEach(() => {
    asked.length = 0;
  });
  afterAll(() => {
    for (const server of [proxy, target]) server.close().closeAllConnections();
  });

  test('connects to the addresses that it is given, unless a proxy does the connecting', async () => {
    const url = targetAddress.replace('127.0.0.1', 'away.test');
    const options = { addresses: ['127.0.0.1'], method: 'POST', body: 'hello' };
    expect(await (await new SystemNetwork({}).fetch(url, options)).text()).toContain('hello');

    const proxied = await new SystemNetwork({ HTTP_PROXY: proxyAddress }).fetch(url, options);
    expect(await proxied.text()).toBe('through the proxy');
  });

  test('says in a sentence that nobody can be reached, and keeps the reason', async () => {
    await expect(new SystemNetwork({}).fetch('http://127.0.0.1:2/')).rejects.toMatchObject({
      name: 'TypeError',
      message: '无法连接到服务器，请检查网络或代理设置',
      cause: { code: 'ECONNREFUSED' },
    });
  });

  test('follows the proxy that is set at the moment, and never for this computer itself', async () => {
    const env: NodeJS.ProcessEnv = {};
    const network = new SystemNetwork(env);
    await expect(network.fetch('http://away.test/a')).rejects.toThrow();

    env.HTTP_PROXY = env.HTTPS_PROXY = proxyAddress;
    expect(await (await network.fetch('http://away.test/b')).text()).toBe('through the proxy');
    await expect(network.fetch('https://away.test/c')).rejects.toThrow();
    expect(asked).toEqual(['GET http://away.test/b', 'CONNECT away.test:443']);

    expect((await network.fetch(targetAddress)).status).toBe(200);
    expect(asked).toHaveLength(2);
    await network.fetch(`${targetAddress}/away`);
    expect(asked.at(-1), 'a redirect').toBe('GET http://away.test/');

    env.NO_PROXY = 'away.test';
    await expect(network.fetch('http://away.test/d')).rejects.toThrow();
    delete env.HTTP_PROXY;
    delete env.HTTPS_PROXY;
    delete env.NO_PROXY;
    await expect(network.fetch('http://away.test/e')).rejects.toThrow();
    expect(asked).toHaveLength(3);
  });

  test('answers arrive in pieces and can be given up', async () => {
    const stop = new AbortController();
    const response = await new SystemNetwork({}).fetch(`${targetAddress}/endless`, { signal: stop.signal });
    const reader = response.body?.getReader();
    const first = await reader?.read();
    expect(new TextDecoder().decode(first?.value)).toBe('first');
    stop.abort();
    await expect(reader?.read()).rejects.toThrow('aborted');
  });

  test('an answer that unpacks without end breaks off, unless the caller sees to that', async () => {
    const url = `${targetAddress}/bomb`;
    await expect((await new SystemNetwork({}).fetch(url)).text()).rejects.toThrow('回复过大');
    const own = await new SystemNetwork({}).fetch(url, { maxBytes: Number.POSITIVE_INFINITY });
    expect(await own.arrayBuffer()).toHaveProperty('byteLength', BOMB_BYTES);
  });

  test('passes an answer on under whatever status it has', async () => {
    const response = await new SystemNetwork({}).fetch(`${targetAddress}/odd`);
    expect(response).toMatchObject({ ok: false, status: 999, statusText: '被拒绝' });
    expect(await response.text()).toBe('no');
  });

  test('never repeats a password that stands in an address', async () => {
    await expect(new SystemNetwork({}).fetch('http://me:secret@a.test/')).rejects.toThrow(/^(?!.*secret)/);
  });

  test('sends forms with their fields', async () => {
    const body = new FormData();
    body.set('名称', '值');
    const response = await new SystemNetwork({}).fetch(targetAddress, { method: 'POST', body });
    const echo = await response.text();
    expect(echo).toMatch(/^multipart\/form-data; ?boundary=/);
    expect(echo).toContain('值');
  });
});

test.each([
  ['nothing but itself', [['127.0.0.1', true]], false],
  ['a cable without an answer', [['169.254.3.4'], ['fe80::1']], false],
  ['an address from a router', [['127.0.0.1', true], ['192.168.1.5']], true],
  ['IPv6 alone', [['fe80::1'], ['2001:db8::7']], true],
] as const)('connected with %s', (_name, addresses, expected) => {
  const list = addresses.map(([address, internal = false]) => describeAddress(address, internal));
  expect(new SystemNetwork({}, () => ({ eth0: list })).isConnected()).toBe(expected);
});

function describeAddress(address: string, internal: boolean): NetworkInterfaceInfo {
  const common = { address, internal, netmask: '', mac: '', cidr: null };
  return address.includes(':') ? { ...common, family: 'IPv6', scopeid: 0 } : { ...common, family: 'IPv4' };
}
