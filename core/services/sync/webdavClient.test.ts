/*
 * Drives the client against every kind of server in the list, through a proxy that notes requests
 * and fails the ones it is told to. Results are judged by the files in the server's folder, the
 * noted requests and the waits that `connect` collects. `dav.write` plays the other device,
 * changing files without the client's knowledge. A fault must be set before the call that is to
 * meet it, and resetting the proxy drops earlier faults and requests.
 */
import { readdirSync } from 'node:fs';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { findFreePort } from '../../../tests/support/freePort';
import { startNginx } from '../../../tests/support/peers/nginx';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import { WebDAVClient, type WebDAVConfig } from './webdavClient';

describe.each(WEBDAV_SERVERS)('with %s', (kind) => {
  const dav = useWebDav(kind);

  function connect(config: WebDAVConfig = {}) {
    const waits: number[] = [];
    let time = Date.now();
    // Stands in for sleeping: the client's clock moves only here, so minutes of waiting cost no
    // time and can be compared exactly.
    const wait = async (ms: number) => {
      waits.push(ms);
      time += ms;
    };
    const client = new WebDAVClient({ ...dav.account, now: () => time, wait, ...config });
    // Without a pass nothing is remembered, and writes would be unconditional.
    client.beginSync();
    return { client, waits };
  }
  const methods = () => dav.proxy.requests.map(({ method }) => method);

  it('makes folders, and keeps names and bytes as they are', async () => {
    const { client } = connect();
    expect(await client.testConnection()).toBe(true);
    await client.createDirectory('笔记');
    await client.createDirectory('/笔记/');
    // `toUrl` escapes `#`, `?` and a `%` without two hex digits after it, so `100%.md` travels as
    // `100%25.md`. The byte order mark must survive both ways.
    await client.uploadText('/笔记/a#1? 100%.md', '\uFEFF你好\r\n');
    // `%20` is an escape already and stays one, so the file on the disk has a space in its name.
    await client.uploadBinary('/笔记/my%20pic.png', Uint8Array.of(0, 255));
    await client.publishJson('/笔记/索引#.json', { a: 1 });

    expect(readdirSync(`${dav.folder}/笔记`).sort()).toEqual(['a#1? 100%.md', 'my pic.png', '索引#.json']);
    expect(await client.downloadText('/笔记/a#1? 100%.md')).toBe('\uFEFF你好\r\n');
    expect([...(await client.downloadBinary('/笔记/my pic.png'))]).toEqual([0, 255]);
    expect(await client.downloadJson('/笔记/索引#.json')).toEqual({ a: 1 });
    expect((await client.list('/笔记/')).filter((entry) => !entry.isDirectory)).toHaveLength(3);

    dav.reset();
    // The first PUT is refused for want of a folder. `put` then creates the missing ones from the
    // top down and repeats it.
    await client.uploadText('/笔记/2026/a', 'into a folder that was deleted');
    expect(dav.read('/笔记/2026/a')).toContain('deleted');
    await client.delete('/笔记/索引#.json');
    // `delete` takes 404 and 409 for success, so a second deletion passes.
    await client.delete('/笔记/索引#.json');
    expect(await client.exists('/笔记/索引#.json')).toBe(false);
  });

  it('overwrites and deletes nothing that changed after it was read', async () => {
    const writes = [
      (client: WebDAVClient) => client.uploadText('/a', 'mine'),
      (client: WebDAVClient) => client.publishJson('/a', 'mine'),
      (client: WebDAVClient) => client.delete('/a'),
    ];
    for (const write of writes) {
      const { client } = connect();
      dav.write('/a', 'old');
      await client.downloadText('/a');
      dav.write('/a', 'theirs');
      await expect(write(client)).rejects.toMatchObject({
        code: 'SYNC_CONCURRENT_WRITE',
        message: '读取后云端内容发生变化，已停止覆盖，请重新同步',
      });
      expect(dav.read('/a')).toBe('theirs');
      // `publishJson` uploads its temporary file before it compares, so a refusal must also clear
      // that away.
      expect(readdirSync(dav.folder)).toEqual(['a']);
    }
  });

  it('writes over its own text, but not over what followed it', async () => {
    const { client } = connect();
    await client.uploadText('/a', 'one');
    await client.uploadText('/a', 'two');
    await client.uploadText('/b', 'one');
    dav.write('/b', 'theirs');
    // This pass wrote `/b` but never read it, so the text is compared with what was written, which
    // gives another message than a change after reading.
    await expect(client.uploadText('/b', 'two')).rejects.toThrow('云端正文已被其他设备修改');
    expect([dav.read('/a'), dav.read('/b')]).toEqual(['two', 'theirs']);
  });

  // After `lose-reply` the text may be stored already and the repeated PUT refused. `uploadText`
  // then finds its own text there and counts it as written.
  it.each(['lose-reply', 'cut-upload', 'drop'] as const)('completes an upload after %s', async (fault) => {
    dav.proxy.fail({ method: 'PUT' }, fault);
    await connect().client.uploadText('/a', 'the whole text');
    expect(dav.read('/a')).toBe('the whole text');
  });

  it('repeats a move only when it has not happened', async () => {
    const { client } = connect();
    dav.proxy.fail({ method: 'MOVE' }, 'drop');
    await client.publishJson('/index', 1);
    expect(dav.read('/index')).toBe('1');

    dav.proxy.reset();
    dav.proxy.fail({ method: 'MOVE' }, 'lose-reply');
    // The server has moved the file and only the answer is lost. The caller gets the error
    // although `/index` holds the new value.
    await expect(connect().client.publishJson('/index', 2)).rejects.toThrow('连接被重置');
    expect(methods().filter((method) => method === 'MOVE')).toHaveLength(1);
    expect(dav.read('/index')).toBe('2');
  });

  it('does without moving where the server refuses every move, but only there', async () => {
    const { client } = connect();
    // Two refusals, one for each form of the target: the whole address and the path alone. Only
    // after both does the client write in place.
    dav.proxy.fail({ method: 'MOVE', times: 2 }, 403);
    await client.publishJson('/index', 1);
    expect(readdirSync(dav.folder)).toEqual(['index']);

    dav.proxy.reset();
    await client.publishJson('/index', 2);
    // The client remembers that moving is refused: no temporary file, just the comparing GET and
    // the PUT.
    expect(methods()).toEqual(['GET', 'PUT']);
    expect(dav.read('/index')).toBe('2');

    const { client: other } = connect();
    await other.publishJson('/other', 1);
    // This client's first move succeeded, so a later refusal is a real failure and must not lead
    // to a write in place.
    dav.proxy.fail({ method: 'MOVE' }, 403);
    await expect(other.publishJson('/other', 2)).rejects.toThrow('WebDAV 权限不足');
    expect([readdirSync(dav.folder), dav.read('/other')]).toEqual([['index', 'other'], '1']);
  });

  it('publishes through a proxy that ends TLS', async () => {
    vi.stubEnv('NODE_TLS_REJECT_UNAUTHORIZED', '0');
    const port = await findFreePort();
    // Without a path in `proxy_pass`, nginx hands on the request's path unchanged, `/dav`
    // included.
    const nginx = await startNginx(port, `location / { proxy_pass ${new URL(dav.proxy.baseUrl).origin}; }`);
    onTestFinished(nginx.stop);
    const { client, waits } = connect({ baseUrl: `https://127.0.0.1:${port}/dav` });
    // The first round finds the form of target that the server accepts, the second reuses it.
    for (const value of [1, 2]) await client.publishJson('/index', value);
    expect([readdirSync(dav.folder), dav.read('/index'), waits]).toEqual([['index'], '2', []]);
  });

  it.each(['cut-upload', 'drop'] as const)('leaves a published file whole after %s', async (fault) => {
    const { client } = connect();
    const publish = (text: string) => client.publishBinary('/a.pdf', Buffer.from(text), '/mine.tmp');
    await publish('the old file');
    // Three faults use up all the attempts at the temporary file, so the target is never touched.
    dav.proxy.fail({ method: 'PUT', times: 3 }, fault);
    await expect(publish('the new file')).rejects.toThrow('连接被重置');
    expect(dav.read('/a.pdf')).toBe('the old file');
    await publish('the new file');
    expect([readdirSync(dav.folder), dav.read('/a.pdf')]).toEqual([['a.pdf'], 'the new file']);
  });

  it('writes where the server refuses a condition that holds, but never over what is new', async () => {
    const { client } = connect();
    const write = (text: string) => {
      dav.proxy.fail({ method: 'PUT' }, 412);
      return client.uploadText('/a', text).finally(() => dav.proxy.reset());
    };
    await write('one');
    await write('two');
    expect(dav.read('/a')).toBe('two');
    // The first GET is the comparison before writing and still sees `two`. The second follows the
    // 412, and by then the other device has written, so the unconditional write must not happen.
    dav.proxy.fail({ method: 'GET', skip: 1 }, () => dav.write('/a', 'theirs'));
    await expect(write('three')).rejects.toMatchObject({ status: 412 });
    expect(dav.read('/a')).toBe('theirs');
  });

  it('does not try a wrong password again', async () => {
    await expect(connect({ password: 'wrong' }).client.testConnection()).rejects.toThrow(
      /^WebDAV 连接测试失败: WebDAV 认证失败：用户名或密码错误 \[PROPFIND \/dav\/\]/,
    );
    expect(methods()).toHaveLength(1);
  });

  it('lets nobody wait at a test for a server that counts requests, but waits with the rest', async () => {
    const { client, waits } = connect({ patience: 3_600_000 });
    dav.proxy.fail({ times: 6 }, 429);
    await expect(client.testConnection({ isUrgent: true })).rejects.toThrow('WebDAV 请求过于频繁');
    expect(waits).toEqual([]);
    expect(await client.exists('/a')).toBe(false);
    // Six refusals make six waits, doubling from one minute up to five. The first is owed to the
    // refusal that the urgent test met. Together they take 22 minutes, within the hour of
    // patience.
    expect(waits).toEqual([60_000, 120_000, 240_000, 300_000, 300_000, 300_000]);
  });

  // What follows needs a server that honours conditions, or is the same with any.
  if (kind !== 'apache') return;

  it('only creates a file that the pass has not seen', async () => {
    dav.write('/a', 'theirs');
    await expect(connect().client.uploadText('/a', 'mine')).rejects.toMatchObject({ status: 412 });
    // No `beginSync` here, so the same write carries no condition.
    await new WebDAVClient(dav.account).uploadText('/a', 'outside a pass');
    expect(dav.read('/a')).toBe('outside a pass');
  });

  // Three attempts leave two waits between them. 507 and 418 fail at the first attempt.
  it.each([
    [503, [1000, 2000], 'WebDAV 服务器错误 (503) [GET /dav/a]: Service Unavailable'],
    [429, [60_000, 120_000], 'WebDAV 请求过于频繁 (429) [GET /dav/a]：服务器限制了请求频率'],
    [507, [], 'WebDAV 存储空间不足 [GET /dav/a]'],
    [418, [], "WebDAV 请求失败 (418) [GET /dav/a]: I'm a Teapot"],
    ['drop', [1000, 2000], '连接被重置'],
    ['cut-reply', [1000, 2000], '响应流传输中断'],
    ['hang', [1000, 2000], '请求传输超时或中断'],
  ] as const)('after %s it waits %j and says "%s"', async (fault, expectedWaits, message) => {
    // The time limit runs on the real clock, unlike the waits, so a hanging server needs a short
    // one.
    const { client, waits } = connect({ timeout: fault === 'hang' ? 50 : 30_000 });
    dav.write('/a', 'some text');
    dav.proxy.fail({ times: 3 }, fault);
    await expect(client.downloadText('/a')).rejects.toMatchObject({ message });
    expect(waits).toEqual(expectedWaits);
  });

  it('tells that nobody listens', async () => {
    const { client } = connect({ baseUrl: `http://127.0.0.1:${await findFreePort()}` });
    await expect(client.exists('/a')).rejects.toThrow('连接被拒绝');
  });

  it('takes no failure for absence because of the name', async () => {
    dav.proxy.fail({}, 403);
    // The error text contains the path, and so `409`. Absence must be told by the status alone.
    await expect(connect().client.exists('/409.png')).rejects.toThrow('WebDAV 权限不足');
  });
});
