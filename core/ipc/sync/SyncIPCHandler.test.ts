/*
 * Drives the sync channels as a page would, against a WebDAV test server and a test database, and
 * checks replies, pushed events, stored files and the requests that went out. start puts a new
 * service and handler into variables that the tests share, and can be called again to play a
 * restart. connect leaves a working account, one finished pass and a reset proxy, so that later
 * faults and request counts begin from nothing. dav.proxy.fail then sets an answer, a broken
 * connection or a callback for coming requests.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { NoteItem } from '../../../common/types/sync/sync';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { NoteDAO } from '../../dao/NoteDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { getInstance as getNetworkService } from '../../services/network/NetworkService';
import { getInstance as getOfflineSyncQueue } from '../../services/sync/OfflineSyncQueue';
import { createDevice } from '../../services/sync/testDevices';
import { V3SyncService } from '../../services/sync/V3SyncService';
import { useTestPages } from '../testPages';
import { SyncIPCHandler } from './SyncIPCHandler';

const dav = useWebDav('apache');
const manager = useTestDatabase();
let service: V3SyncService;
let handler: SyncIPCHandler | undefined;

/** As a start of the program does. */
function start(wait = async () => {}): Promise<void> {
  // The former handler goes first: destroy stops its timer and takes the listeners off its
  // service, or a second start within a test would leave two services at work.
  handler?.destroy();
  // The default wait ends at once, so a pass loses no time in its pauses. A test that needs a pass
  // to stand still hands in a wait that never settles.
  service = new V3SyncService({
    manager,
    userDataPath: pages.folder,
    deviceId: 'test',
    wait,
  });
  handler = new SyncIPCHandler(service);
  return handler.initialize();
}

/**
 * The promise is dropped, yet requests can follow at once, because initialize registers the
 * channels before its first await. start reads pages.folder, so it must not run before
 * useTestPages has returned.
 */
const pages = useTestPages(() => void start());
const { ask } = pages;
afterEach(() => {
  // Comes before the real clock returns, so that an interval made on the fake clock is cleared on
  // that clock.
  service.stopAutoSync();
  vi.useRealTimers();
});

const inData = (name: string) => path.join(pages.folder, name);
const readStored = () => JSON.parse(readFileSync(inData('v3-sync-config.json'), 'utf8'));
/**
 * The empty string fills the name that the channel's handler ignores. Changes come last and win:
 * with { password: 'wrong' } the rest of the account stays valid.
 */
const switchTo = (changes: object = {}) => ask('sync:switch-service', '', { ...dav.account, ...changes });

async function connect(): Promise<void> {
  await switchTo();
  expect(await ask('sync:manual-sync')).toMatchObject({ success: true });
  dav.proxy.reset();
}

// The note is created after the pass has been asked for but before hold, so it shows that hold
// settles only when such late work is on the server too.
it('is held for a restore: what is new here is sent first, and no other pass starts', async () => {
  await connect();
  const events: string[] = [];
  // Listens once, so the list shows that a pass completed before hold settled, not how many did.
  service.once('syncComplete', () => events.push('complete'));
  service.toggleAutoSync(false);
  const running = service.sync();
  const { sync_id } = new NoteDAO(manager).create({ title: 'new' });
  const release = await service.hold();
  expect(events).toEqual(['complete']);
  expect(dav.read('/Zezar/manifest.json')).toContain(sync_id);
  await running;

  await expect(service.sync()).rejects.toThrow('正在恢复备份');
  await expect(service.forceFullSync()).rejects.toThrow('正在恢复备份');
  // The hold is not written down as a switched-off account, and after the release passes run again
  // without any new setting.
  expect(readStored()).toMatchObject({ enabled: true });
  release();
  expect(await service.sync()).toMatchObject({ success: true });
});

describe('the account', () => {
  it('is stored only when it works, and syncs by itself soon after', async () => {
    await expect(switchTo({ password: 'wrong' })).rejects.toThrow('用户名或密码错误');
    // A bare 200 is no proof of a WebDAV server, so the connection test has to fail on it as well.
    dav.proxy.fail({}, 200);
    await expect(switchTo()).rejects.toThrow('WebDAV 连接测试失败');
    expect(existsSync(inData('v3-sync-config.json'))).toBe(false);

    await switchTo();
    service.catchUp(); // The program has just started.
    // Nobody asks for a pass here. Both completions come from the service itself, hence the long
    // limit.
    await vi.waitFor(() => expect(pages.pushed('sync:complete')).toHaveLength(2), 30_000);
    expect(await ask('sync:get-config')).toMatchObject({ enabled: true, status: 'success' });
    // The password is looked for with its quotes, as a whole JSON string, so a longer word that
    // contains it would not count.
    expect(JSON.stringify(await ask('sync:get-status'))).not.toContain('"pw"');
    expect(readStored().lastSyncTime).toBeGreaterThan(0);
  });

  it('keeps its base for a new password, and loses it for another folder', async () => {
    await connect();
    await ask('sync:manual-sync');
    await ask('sync:save-config', { password: 'pw' });
    expect(existsSync(inData('sync-manifest.json'))).toBe(true);
    // Another rootPath sets lastSyncTime back to 0 and removes sync-manifest.json, since what was
    // noted about the former folder says nothing about the new one.
    expect(await ask('sync:save-config', { rootPath: 'Other' })).toMatchObject({ lastSyncTime: 0 });
    expect(existsSync(inData('sync-manifest.json'))).toBe(false);
  });

  it('lets no pass start while it changes, and none go to the old folder afterwards', async () => {
    await connect();
    const attempts: unknown[] = [];
    // The callback runs in the middle of the account change and tries to start a pass. Had that
    // pass gone through, attempts would stay empty; the one entry below is its rejection.
    dav.proxy.fail({ method: 'PROPFIND' }, () => service.sync().catch((error) => attempts.push(error)));
    dav.proxy.fail({ method: 'PROPFIND' }, 403);
    await expect(switchTo({ rootPath: 'Other' })).rejects.toThrow('权限不足');
    expect(attempts).toHaveLength(1);

    // Although the switch was rejected with 403, the new folder stands: this pass writes to Other
    // and sends nothing to Zezar.
    await ask('sync:manual-sync');
    expect(dav.proxy.requests.filter((request) => request.path.includes('Zezar'))).toEqual([]);
    expect(dav.read('/Other/manifest.json')).toBeDefined();
  });

  it.each(['sync:manual-sync', 'sync:force-full-sync', 'the timer'] as const)(
    'is tried again by %s when the server was away at the start, and stays on meanwhile',
    async (next) => {
      await connect();
      await ask('sync:toggle-auto-sync', true);
      // setTimeout stays real, so whatever waits on it goes on while the interval is jumped over.
      vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
      // The drops have to last for the start and for the manual pass after it, which both must
      // fail. The try after those gets through.
      dav.proxy.fail({ times: 6 }, 'drop');
      await start();
      expect(service.getStatus()).toMatchObject({ enabled: true, status: 'error' });
      await expect(ask('sync:manual-sync')).rejects.toThrow('连接被重置');
      expect(readStored().enabled).toBe(true);
      // Listens before the trigger, or a quick completion could be missed. For the timer, 300_000
      // ms are five minutes.
      const completed = new Promise((resolve) => service.once('syncComplete', resolve));
      if (next === 'the timer') vi.advanceTimersByTime(300_000);
      else await ask(next);
      expect(await completed).toMatchObject({ success: true });
    },
  );

  it('says soon that its server is silent, and asks again at once when it is told to', async () => {
    await connect();
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    dav.proxy.fail({}, 'hang');
    // Not awaited, because the start hangs on the silent server. The status must tell of the
    // silence after four seconds all the same.
    void start();
    vi.advanceTimersByTime(4000);
    expect(await ask('sync:get-config')).toMatchObject({
      ...{ enabled: true, status: 'error', lastErrorCategory: 'network' },
      lastError: expect.stringContaining('还没有响应'),
    });
    // The real clock has to be back before the next passes, whose time limits would otherwise
    // stand still.
    vi.useRealTimers();
    // Two manual requests in a row both succeed, unlike a forced pass during a manual one, which
    // is refused.
    const impatient = [ask('sync:manual-sync'), ask('sync:manual-sync')];
    expect(await Promise.all(impatient)).toMatchObject([{ success: true }, { success: true }]);
    expect(service.getStatus()).toMatchObject({ status: 'success', lastError: null });
  });

  it.each(['sync:clear-all', 'sync:disable'] as const)(
    'stays off after %s during the start',
    async (channel) => {
      await connect();
      // The channel is asked while the start is talking to the server. When the start goes on, it
      // must not switch the account on again, and the second start shows that the choice was
      // stored.
      dav.proxy.fail({}, () => ask(channel));
      await start();
      expect(service.getStatus()).toMatchObject({ enabled: false, status: 'disabled', lastError: null });
      await start();
      expect(service.isEnabled).toBe(false);
    },
  );

  it('leaves nothing of the remote folder behind when it is cleared', async () => {
    await connect();
    // Planted by hand, so that the check also covers this manifest. The pattern below catches
    // names such as v3-sync-config.json and sync-manifest.json.
    writeFileSync(inData('sync-widgets-v2-manifest.json'), '{}');
    await ask('sync:clear-all');
    expect(readdirSync(pages.folder).filter((name) => /sync.*\.json/.test(name))).toEqual([]);
    expect(service.getStatus()).toMatchObject({ lastSyncTime: 0, accountConfigured: false });
  });

  it('goes off with its last category, and on with the next', async () => {
    await connect();
    // Removing the last category switches the whole service off, which is why the manual pass then
    // fails.
    for (const category of service.config.syncCategories) await ask('sync:disable-category', category);
    await expect(ask('sync:manual-sync')).rejects.toThrow('同步服务未启用');
    dav.proxy.fail({ method: 'PROPFIND' }, 403);
    await expect(ask('sync:enable-category', 'notes')).rejects.toThrow('WebDAV 连接测试失败');
    await ask('sync:enable-category', 'todos');
    expect(service.getStatus()).toMatchObject({ enabled: true, config: { syncCategories: ['todos'] } });
  });
});

describe('a pass', () => {
  it('brings the files of all notes into line once their category is back on', async () => {
    await connect();
    const nameOf = (digit: string) => `attachments/${digit.repeat(40)}.pdf`;
    // The first file lies only on this device, the second only on the other one, and the third on
    // neither, though a note names it.
    const [ours, theirs, nowhere] = [nameOf('a'), nameOf('b'), nameOf('c')];
    const other = await createDevice('other', dav.account);
    await ask('sync:disable-category', 'attachments');
    mkdirSync(inData('attachments'));
    writeFileSync(inData(ours), 'ours');
    new NoteDAO(manager).create({ content: `[a](${ours}) [b](${nowhere})` });
    other.putFile(theirs, 'theirs');
    other.write('theirs', { content: `[a](${theirs})` });
    expect(await other.engine.performSync()).toMatchObject({ errors: 0 });
    await ask('sync:manual-sync');
    // The other device has received a note whose files are not on the server, and its pass reports
    // that as an error.
    expect(await other.engine.performSync()).toMatchObject({ errors: 1 });

    await ask('sync:enable-category', 'attachments');
    // A refused upload costs one error and is made up for by the next pass. The file that exists
    // nowhere adds no error there.
    dav.proxy.fail({ method: 'PUT', path: /attachments/ }, 403);
    expect(await service.sync()).toMatchObject({ errors: 1 });
    expect(await service.sync()).toMatchObject({ errors: 0 });
    expect(readFileSync(inData(theirs), 'utf8')).toBe('theirs');
    await other.engine.performSync();
    expect(other.readFile(ours)).toBe('ours');

    // Once all is in line, a further pass sends no request about attachments, not even for the
    // missing one.
    dav.proxy.reset();
    await service.sync();
    expect(dav.proxy.requests.filter(({ path: file }) => file.includes('attachments'))).toEqual([]);
  });

  it('does not start while a window cannot save', async () => {
    await connect();
    // The page of the second window refuses to save. The pass must end before its first request,
    // or it would send notes without what was typed there.
    vi.spyOn(pages.windows[1], 'callPage').mockResolvedValue({ success: false, error: '磁盘已满' });
    await expect(ask('sync:manual-sync')).rejects.toThrow('磁盘已满');
    expect(pages.pushed('sync:error')).toContainEqual([0, { message: '磁盘已满' }]);
    expect(dav.proxy.requests).toEqual([]);
  });

  it('keeps others away while it runs', async () => {
    await connect();
    // Left running on purpose while the other requests are refused. It is awaited at the end so
    // that it doesn't reach into the next test.
    const pass = ask('sync:manual-sync');
    await expect(ask('sync:force-full-sync')).rejects.toThrow('同步已在进行中');
    await expect(ask('sync:clear-all')).rejects.toThrow('请等待当前同步完成后再清除配置');
    await pass;
  });

  it.each(['sync:disable', 'sync:clear-all', 'a restore'] as const)(
    'that waits for a server which counts requests gives way to %s',
    async (channel) => {
      await connect();
      // This wait never ends, so the pass can only finish by being told to give up.
      await start(() => new Promise(() => {}));
      dav.proxy.fail({ path: /manifest/ }, 429);
      const pass = service.sync().catch((error: Error) => error.message);
      // Makes sure that the pass has reached its wait. Asked earlier, the channel would meet a
      // pass at work, which is refused rather than stopped.
      await vi.waitFor(() => expect(service.getStatus().waitingUntil).toBeGreaterThan(Date.now()), 10_000);
      await (channel === 'a restore' ? service.hold() : ask(channel));
      expect(await pass).toContain('下次同步会继续');
      expect(service.getStatus()).toMatchObject({ syncing: false, waitingUntil: 0 });
    },
  );

  it.each([
    ['a text', 'text'],
    ['a picture', '![](images/a.png)'],
  ])(
    'that finds the server full with %s says so, and does not count as the last sync',
    async (_, content) => {
      await connect();
      // Kept for comparison: the pass completes, but with an error, so the time of the last sync
      // must stay as it was.
      const { lastSyncTime } = service.getStatus();
      mkdirSync(inData('images'));
      writeFileSync(inData('images/a.png'), 'picture');
      new NoteDAO(manager).create({ title: 'new', content });
      // 507 is the WebDAV status for insufficient storage. The picture lies in the folder in both
      // rows, but only the second note refers to it.
      dav.proxy.fail({ method: 'PUT', path: /notes|images/, times: 9 }, 507);
      await ask('sync:manual-sync');
      expect(service.getStatus()).toMatchObject({
        lastError: expect.stringMatching(/^同步完成但有 1 个错误：WebDAV 存储空间不足/),
        lastErrorCategory: 'quota',
        lastSyncTime,
      });
    },
  );

  it('comes by the timer', async () => {
    await connect();
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
    await ask('sync:set-auto-sync-interval', 10);
    // While the timer is off there is no next time, even with an interval set. Ten minutes are the
    // 600_000 ms advanced below.
    expect(service.getStatus().nextAutoSyncTime).toBe(0);
    await ask('sync:toggle-auto-sync', true);
    const completed = new Promise((resolve) => service.once('syncComplete', resolve));
    vi.advanceTimersByTime(600_000);
    expect(await completed).toMatchObject({ success: true });
  });

  it('is queued while there is no network', async () => {
    vi.spyOn(getNetworkService(), 'isOnline').mockReturnValue(false);
    expect(await ask('sync:manual-sync')).toMatchObject({ offline: true, error: '当前离线，已加入同步队列' });
    expect(getOfflineSyncQueue().length).toBe(1);
  });
});

it('asks about a conflict until there is a valid answer, or for five minutes', async () => {
  // Has to come before the questions, so that their time limits run on the fake clock.
  vi.useFakeTimers();
  const localVersion: NoteItem = {
    ...{ id: 'n', title: '', content: '', note_type: 'markdown', tags: '', category: '', meta: null },
    ...{ created_at: 0, updated_at: 0, is_pinned: 0, is_favorite: 0, is_deleted: 0, deleted_at: null },
  };
  const question = {
    fileId: 'n',
    fileName: '',
    localVersion,
    remoteVersion: '',
    localTime: 0,
    remoteTime: 0,
  };
  // Three questions stand at once. The catch turns a rejection into its message, so each outcome
  // is a plain string.
  const outcomes = [1, 2, 3].map(() =>
    handler?.requestConflictResolution({ ...question, fileType: 'note' }).catch(({ message }) => message),
  );
  expect(pages.pushed('sync:conflict')[0]).toMatchObject([0, { conflictId: 'conflict_1', fileId: 'n' }]);
  // An invalid answer leaves the question open, so the valid one after it still counts.
  expect(await ask('sync:resolve-conflict', 'conflict_1', 'both')).toMatchObject({ error: '无效的解决方案' });
  // No pass is running, so this reply doesn't wait for the chosen text to arrive.
  await ask('sync:resolve-conflict', 'conflict_1', 'remote');
  await ask('sync:resolve-conflict', 'conflict_2', 'cancel');
  // Only the third question is still open and runs out. The first two cleared their timers when
  // they were answered, and a late answer to the third finds nothing.
  vi.advanceTimersByTime(300_000);
  expect(await Promise.all(outcomes)).toEqual(['remote', '用户取消同步', '冲突解决超时']);
  expect(await ask('sync:resolve-conflict', 'conflict_3', 'local')).toMatchObject({
    error: '冲突不存在或已解决',
  });
});

describe('single pictures', () => {
  function store(name: string): string {
    mkdirSync(inData('images'), { recursive: true });
    writeFileSync(inData(name), 'picture');
    return inData(name);
  }

  it('come down whole or not at all', async () => {
    await connect();
    dav.write('/Zezar/images/whiteboard/图.PNG', 'picture');
    const localPath = inData('images/whiteboard/图.PNG');
    // The reply breaks off halfway, and no partial file may remain under the final name.
    dav.proxy.fail({}, 'cut-reply');
    expect(await ask('sync:download-image', 'whiteboard/图.PNG')).toMatchObject({ success: false });
    expect(existsSync(localPath)).toBe(false);
    // Both spellings lead to the same file: the query and the leading ./ are dropped here, while
    // the shorter name above gets images/ put before it.
    expect(await ask('sync:download-image', './images/whiteboard/图.PNG?x=1')).toEqual({
      success: true,
      localPath,
    });
    expect(readFileSync(localPath, 'utf8')).toBe('picture');
  });

  it('go up, and their folders are asked for once', async () => {
    await switchTo();
    // Keeps passes that nobody asked for out of the request count below.
    service.stopAutoSync();
    await ask('sync:upload-image', store('images/a.png'), 'a.png');
    dav.proxy.reset();
    await ask('sync:upload-image', store('images/b.png'), 'b.png');
    // The one request is the upload itself. The folder was dealt with during the first upload.
    expect(dav.proxy.requests).toHaveLength(1);
    expect(dav.read('/Zezar/images/a.png')).toBe('picture');
  });

  // The names fail at different steps: empty after trimming, two dots, a colon with a backslash,
  // an unknown subfolder, and an ending that is no picture's.
  it('are the only files that a page can name', async () => {
    await connect();
    for (const [given, error] of [
      [' ', '无效的图片路径'],
      ['images/../a.png', '非法的图片相对路径'],
      ['C:\\a.png', '非法的图片相对路径'],
      ['images/sub/a.png', '不支持同步的图片路径'],
      ['zezar.db', '不支持同步的图片路径'],
    ]) {
      expect(await ask('sync:download-image', given)).toEqual({ success: false, error });
    }
    // The source exists, but it isn't the file that a.png stands for, so it is not sent.
    expect(await ask('sync:upload-image', inData('v3-sync-config.json'), 'a.png')).toMatchObject({
      success: false,
    });
    expect(dav.proxy.requests).toEqual([]);
  });

  it.each([
    ['settings', undefined],
    ['todos', 'picture'],
  ])('that are unused are deleted on the server only with notes and todos (%s off)', async (off, left) => {
    await connect();
    await ask('sync:disable-category', off);
    await ask('sync:upload-image', store('images/a.png'), 'a.png');
    // null means the default age, which a picture made just now has not reached. With 0 days it
    // counts, and its seven letters make the total size.
    expect(await ask('sync:get-unused-images-stats', null)).toMatchObject({ data: { orphanedCount: 0 } });
    expect(await ask('sync:cleanup-unused-images', 0)).toMatchObject({
      data: { deletedCount: 1, totalSize: 7 },
    });
    expect(dav.read('/Zezar/images/a.png')).toBe(left);
  });
});
