import { afterEach, expect, it, vi } from 'vitest';
import { hostAllowed } from '../../../../common/widgetFrame/hostAllowed';
import type { Network } from '../../../shell';
import { isPrivateAddress } from './addresses';
import { WidgetNet } from './WidgetNet';

const PUBLIC = '203.0.113.5';
const NAMES = new Map([
  ['a.org', [PUBLIC]],
  ['mixed.a.org', [PUBLIC, '10.1.2.3']],
]);

function createNet(answer: Network['fetch'] = async () => new Response('ok')) {
  const request = vi.fn(answer);
  const net = new WidgetNet({
    request,
    resolve: async (host) => NAMES.get(host) ?? Promise.reject(new Error('ENOTFOUND')),
  });
  const ask = (params: object = {}, owner = 'w') =>
    net.fetch({ url: 'https://a.org/', ...params }, { owner, hosts: ['*.a.org', PUBLIC] });
  return { request, ask };
}

afterEach(() => void vi.useRealTimers());

it('tells private addresses from public ones', () => {
  const own =
    '0.1.2.3 127.9.9.9 100.64.0.1 169.254.1.1 172.31.0.1 192.168.0.1 198.19.0.1 255.255.255.255 :: ::1';
  const others = 'fd00::1 fe80::1%eth0 ff02::1 ::ffff:10.0.0.1 ::ffff:7f00:1 a.org';
  expect(`${own} ${others}`.split(' ').filter((address) => !isPrivateAddress(address))).toEqual([]);
  expect(
    [PUBLIC, '172.32.0.1', '100.128.0.1', '2001:db8::1', '::ffff:8.8.8.8'].filter(isPrivateAddress),
  ).toEqual([]);
});

it('matches hosts by whole labels', () => {
  const hosts = ['a.org', 'x.y.a.org', 'bada.org', 'a.org.evil.net', 'b.org', 'x.b.org'];
  expect(hosts.filter((host) => hostAllowed(host, ['*.a.org', 'b.org']))).toEqual([
    'a.org',
    'x.y.a.org',
    'b.org',
  ]);
});

it.each([
  ['http://a.org/', 'NET_INSECURE'],
  ['file:///etc/passwd', 'NET_INSECURE'],
  ['https://me:secret@a.org/', 'NET_INVALID'],
  ['https://a.org:8443/', 'NET_HOST_NOT_ALLOWED'],
  ['https://b.org/', 'NET_HOST_NOT_ALLOWED'],
  [`https://${PUBLIC}/`, 'NET_HOST_NOT_ALLOWED'],
  ['https://gone.a.org/', 'NET_DNS_FAILED'],
  ['https://mixed.a.org/', 'NET_PRIVATE_ADDRESS'],
])('never asks %s, also not after a redirect', async (url, code) => {
  const { ask, request } = createNet(
    async () => new Response(null, { status: 302, headers: { location: url } }),
  );
  await expect(ask({ url })).rejects.toMatchObject({ code });
  await expect(ask()).rejects.toMatchObject({ code });
  expect(request).toHaveBeenCalledOnce();
});

it('sends only harmless headers, to the addresses that were checked', async () => {
  const { ask, request } = createNet();
  const headers = { Cookie: 'a', 'Sec-X': 'a', 'a b': 'a', HOST: 'b.org', 'X-Key': 7 };
  await ask({ url: 'https://A.org:443/', method: 'post', headers, body: { a: 1 } });
  const options = request.mock.lastCall?.[1];
  expect(options).toMatchObject({ method: 'POST', body: '{"a":1}', addresses: [PUBLIC] });
  expect(options?.headers).toEqual({ 'X-Key': '7', 'Content-Type': 'application/json' });
  await expect(ask({ method: 'TRACE' })).rejects.toThrow('不支持的请求方法 TRACE');
  await expect(ask({ body: '字'.repeat(400_000) })).rejects.toThrow('请求内容超过 1MB 上限');
});

it.each([
  ['application/ld+json', '{"a":1}', 'auto', { a: 1 }],
  ['application/problem+json', '{', 'auto', '{'],
  ['application/jsonp', '1', 'auto', '1'],
  ['application/json', '1', 'text', '1'],
  ['text/plain', ' ', 'json', null],
  ['text/plain', '{', 'json', 'NET_BAD_JSON'],
  ['image/png', 'hi', 'base64', 'aGk='],
])('decodes %s %j as %s', async (type, body, responseType, decoded) => {
  const { ask } = createNet(async () => new Response(body, { headers: { 'content-type': type } }));
  expect(
    await ask({ responseType }).then(
      ({ data }) => data,
      ({ code }) => code,
    ),
  ).toEqual(decoded);
});

it.each(['text/plain', 'text/plain; charset=GBK'])('reads Chinese that is not UTF-8, as %s', async (type) => {
  const bytes = Buffer.from('c4e3bac3cac0bde7', 'hex');
  const { ask } = createNet(async () => new Response(bytes, { headers: { 'content-type': type } }));
  expect(await ask()).toMatchObject({ data: '你好世界' });
});

it('stops reading an answer that never ends', async () => {
  const endless = new ReadableStream({ pull: (stream) => stream.enqueue(new Uint8Array(65_536)) });
  await expect(createNet(async () => new Response(endless)).ask()).rejects.toThrow('响应超过 5MB 上限');
});

it('gives a server twenty seconds', async () => {
  vi.useFakeTimers();
  const { ask } = createNet(
    (_url, options) => new Promise((_answer, fail) => options?.signal?.addEventListener('abort', fail)),
  );
  await Promise.all([expect(ask()).rejects.toThrow('请求超时'), vi.advanceTimersByTimeAsync(20_000)]);
});

it('admits 120 requests of a widget in a minute', async () => {
  vi.useFakeTimers({ now: 59_999 });
  const { ask } = createNet();
  await Promise.all(Array.from({ length: 120 }, () => ask()));
  await expect(ask()).rejects.toMatchObject({ code: 'NET_RATE_LIMITED' });
  await ask({}, 'another');
  vi.advanceTimersByTime(1);
  expect(await ask()).toMatchObject({ ok: true, data: 'ok' });
});
