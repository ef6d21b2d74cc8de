import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import http from 'node:http';
import https from 'node:https';
import net, { type Server } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { makeCertificate } from '../../../tests/support/certificate';
import { listenOnFreePort } from '../../../tests/support/freePort';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { ProxyService } from './ProxyService';

const manager = useTestDatabase();
const settings = new SettingDAO(manager);
const config = { enabled: true, protocol: 'http', host: '10.0.0.2', port: '7890' };
afterEach(() => vi.restoreAllMocks());

it('keeps the proxy and puts it into force', () => {
  const env: NodeJS.ProcessEnv = { HTTP_PROXY: 'inherited' };
  const service = new ProxyService({ settings, env });
  expect(service.getConfig()).toEqual({ enabled: false, protocol: 'http', host: '127.0.0.1', port: '7890' });

  expect(service.saveConfig({ ...config, host: ' 10.0.0.2 ', protocol: { value: 'http' } })).toEqual({
    success: true,
    message: '代理配置已保存',
  });
  expect(service.getConfig()).toEqual(config);
  expect(env).toEqual({ HTTP_PROXY: 'http://10.0.0.2:7890', HTTPS_PROXY: 'http://10.0.0.2:7890' });
  settings.set('proxy_port', '1080'); // By somebody else.
  service.saveConfig({ host: 'proxy.example' });
  expect(service.getConfig()).toEqual({ ...config, host: 'proxy.example', port: '1080' });
  expect(env.HTTP_PROXY).toBe('http://proxy.example:1080');
  service.saveConfig({ enabled: false });
  expect(env).toEqual({});
});

it.each([
  ['http://127.0.0.1:1080/', '127.0.0.1', '1080'],
  ['localhost:1080', 'localhost', '1080'],
  ['https://me:secret@proxy.example', 'me:secret@proxy.example', '7890'],
  ['[::1]:1080', '[::1]', '1080'],
  ['127.0.0.1：1080', '127.0.0.1', '1080'],
])('takes %s apart, also where an earlier edition has stored it', (address, host, port) => {
  const env: NodeJS.ProcessEnv = {};
  const service = new ProxyService({ settings, env });
  service.saveConfig({ ...config, host: address });
  expect(env.HTTP_PROXY).toBe(`http://${host}:${port}`);
  settings.set('proxy_host', address);
  expect(service.getConfig()).toEqual({ ...config, host, port });
});

it.each(['http:', 'http:/', 'http://'])(
  'leaves the proxy in force while another is half typed: %s',
  (host) => {
    const env: NodeJS.ProcessEnv = { HTTP_PROXY: 'http://10.0.0.2:7890' };
    new ProxyService({ settings, env }).saveConfig({ ...config, host });
    expect(env).toEqual({ HTTP_PROXY: 'http://10.0.0.2:7890' });
  },
);

it('mends a protocol that was once stored as a record', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  settings.set('proxy_protocol', '[object Object]');
  expect(new ProxyService({ settings, env: {} }).getConfig().protocol).toBe('http');
  expect(settings.get('proxy_protocol')?.value).toBe('http');
});

describe('trying a proxy', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-proxy-'));
  const file = (name: string) => path.join(folder, name);
  const servers: Server[] = [];
  let target: string;
  let status = 200;

  async function listen(server: Server): Promise<string> {
    servers.push(server);
    return String(await listenOnFreePort(server));
  }

  beforeAll(async () => {
    makeCertificate(folder, 'localhost');
    const identity = { key: readFileSync(file('key.pem')), cert: readFileSync(file('cert.pem')) };
    const server = https.createServer(identity, (_request, response) => response.writeHead(status).end('{}'));
    target = `https://localhost:${await listen(server)}/discovery/v1/apis`;
  });
  afterAll(() => {
    for (const server of servers) server.close();
    rmSync(folder, { recursive: true });
  });

  const attempt = (port: string, silenceLimitMs?: number) => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const certificate = readFileSync(file('cert.pem'), 'utf8');
    const service = new ProxyService({ settings, env: {}, target, certificate, silenceLimitMs });
    return service.testConnection({ enabled: false, protocol: 'http', host: '127.0.0.1', port });
  };

  it('goes through its tunnel, switched on or not', async () => {
    const proxy = http.createServer();
    const asked: (string | undefined)[] = [];
    proxy.on('connect', (request: http.IncomingMessage, socket: net.Socket) => {
      asked.push(request.url);
      const far = net.connect(Number(request.url?.split(':')[1]), '127.0.0.1', () => {
        socket.write('HTTP/1.1 200 Connection established\r\n\r\n');
        far.pipe(socket).pipe(far);
      });
      for (const end of [far, socket]) end.on('error', () => {});
    });
    const port = await listen(proxy);
    expect(await attempt(port)).toMatchObject({ success: true, data: { latency: expect.any(Number) } });
    expect(asked).toEqual([new URL(target).host]);
    status = 403;
    expect(await attempt(port)).toEqual({ success: false, error: 'HTTP 403: 无法访问 Google API' });
  });

  it('says what went wrong', async () => {
    expect(await attempt('78:90')).toEqual({ success: false, error: '代理地址无效，请检查主机地址和端口' });
    const closed = net.createServer();
    const port = await listen(closed);
    closed.close();
    expect(await attempt(port)).toMatchObject({
      error: '代理连接失败: 连接被拒绝，请确认代理软件正在运行',
    });
  });

  it('gives up after a long silence', async () => {
    const silent = net.createServer((socket) => socket.on('error', () => {}));
    expect(await attempt(await listen(silent), 200)).toEqual({
      success: false,
      error: '代理连接超时 (10秒)',
    });
  });
});
