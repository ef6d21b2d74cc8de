/*
 * Sends the system channels the requests a page would send, on a recording shell and a temporary
 * folder that serves as user data and resources at once. Dialogs, notifications and opened targets
 * are recorded in place of being shown, and the network is replaced by a table of answers by
 * address. The groups cover facts about the program, dialogs, opening things outside, reading
 * pictures and the two-step search for updates.
 */
import { mkdirSync, truncateSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { PROJECT } from '../../../common/projectAddresses';
import { failure } from '../../../common/testAnswers';
import { getInstance as getDatabaseManager } from '../../dao/DatabaseManager';
import { useTestPages } from '../testPages';
import { registerSystemHandlers } from './systemHandlers';

const pages = useTestPages(registerSystemHandlers);
const { ask } = pages;

const SUCCESS = { success: true };

/**
 * Puts a file of exactly the wanted size into the folder: truncating shortens the three bytes or
 * fills up with zeros, so 12 MB need no large buffer in memory. With the default size the bytes 1,
 * 2, 3 remain, which are AQID in base64.
 */
function place(name: string, size = 3): string {
  const file = path.join(pages.folder, name);
  writeFileSync(file, Uint8Array.of(1, 2, 3));
  truncateSync(file, size);
  return file;
}

it('tells about the program and the computer', async () => {
  const { program } = pages.recording;
  expect(await ask('system:get-platform')).toBe(process.platform);
  expect(await ask('system:get-version')).toBe(program.version);
  expect(await ask('system:get-path', 'documents')).toBe(path.join(pages.folder, 'documents'));
  expect(await ask('system:get-distribution')).toBe('direct');
  // Switched after registration: the handler has to look at the flag on each request, not once at
  // the start.
  program.isStorePackage = true;
  expect(await ask('system:get-distribution')).toBe('microsoft-store');
  // The total is expected to be exactly the size of this file, so anything else placed in the
  // folder before the request would change it.
  place('zezar.db', 1000);
  expect(await ask('system:get-storage-usage')).toMatchObject({
    userDataPath: pages.folder,
    totalBytes: 1000,
  });
});

it('shows the dialogs that a page describes, and keeps its window waiting', async () => {
  const { dialogs, shell } = pages.recording;
  const showOpenDialog = vi.spyOn(shell.dialogs, 'showOpenDialog');
  dialogs.openAnswers.push(['/a.md']);
  dialogs.saveAnswers.push('/b.md');
  // The number is the index of the pressed button, here the second one, 'b'.
  dialogs.buttonAnswers.push(1);
  const options = { title: '选择', properties: ['openDirectory'] };
  expect(await ask('system:show-open-dialog', options)).toEqual({ canceled: false, filePaths: ['/a.md'] });
  expect(await ask('system:show-save-dialog', {})).toEqual({ canceled: false, filePath: '/b.md' });
  expect(await ask('system:show-message-box', { message: '?', buttons: ['a', 'b'] })).toEqual({
    response: 1,
  });
  // The one prepared answer was used up above, and a dialog without an answer counts as cancelled.
  expect(await ask('system:show-open-dialog', {})).toEqual({ canceled: true, filePaths: [] });
  // The window of the asking page must be passed along, as it is what ties the dialog to that
  // page.
  expect(showOpenDialog).toHaveBeenCalledWith(options, pages.windows[0]);
});

it('copies and reads text', async () => {
  expect(await ask('system:write-text', '文字')).toBe(true);
  expect(await ask('system:read-text')).toBe('文字');
});

it('shows a notification with the logo, unless it has a picture of its own', async () => {
  const notify = vi.spyOn(pages.recording.shell.notifications, 'show');
  const notice = { title: '标题', body: '内容' };
  expect(await ask('system:show-notification', notice)).toEqual(SUCCESS);
  // No logo exists yet, so the handler passes an icon that is undefined. This comparison treats
  // that like a notice without an icon.
  expect(notify).toHaveBeenLastCalledWith(notice);
  // The file is looked for at each notification, so creating it between two requests is enough to
  // change the second.
  const logo = place('logo.png');
  await ask('system:show-notification', notice);
  expect(notify).toHaveBeenLastCalledWith({ ...notice, icon: logo });
  await ask('system:show-notification', { ...notice, icon: '/own.png' });
  expect(notify).toHaveBeenLastCalledWith({ ...notice, icon: '/own.png' });
  // Holds for one call. The shell reports a lack of support as a value and does not throw, and the
  // handler must turn that into a failure.
  notify.mockResolvedValueOnce('unsupported');
  expect(await ask('system:show-notification', notice)).toEqual(failure('系统不支持通知'));
});

describe('opening', () => {
  it.each<[RequestChannel, string]>([
    ['system:open-external', 'https://example.org/?a=1'],
    ['system:open-external', 'mailto:anna@example.org?subject=Hi'],
    ['system:open-path', '/any/where.pdf'],
    ['system:open-system-page', 'store-updates'],
    ['system:open-system-page', 'startup-apps'],
  ])('%s %s', async (channel, target) => {
    expect(await ask(channel, target)).toEqual(SUCCESS);
    expect(pages.recording.opened).toEqual([target]);
  });

  // Besides the message, the empty list of opened targets matters: a refused target must not have
  // reached the system before the failure was answered.
  it.each<[RequestChannel, unknown, string]>([
    ['system:open-external', 'file:///etc/passwd', '仅支持 http/https/mailto 协议'],
    ['system:open-external', 'abc', 'URL 格式无效'],
    ['system:open-external', 5, 'URL 必须是字符串'],
    ['system:open-path', ' ', '文件路径 不能为空'],
    ['system:open-system-page', 'bluetooth', '不支持的系统页面'],
  ])('%s refuses %s', async (channel, target, error) => {
    expect(await ask(channel, target)).toEqual(failure(error));
    expect(pages.recording.opened).toEqual([]);
  });

  it('only shows a program that a text leads to', async () => {
    // The list of opened targets holds bare paths and does not tell showing from opening, so the
    // spy is needed to see that the file was shown in its folder.
    const show = vi.spyOn(pages.recording.shell.system, 'showItemInFolder');
    const program = place('安装说明.desktop');
    expect(await ask('system:open-path', program)).toEqual(failure(expect.stringContaining('没有直接运行')));
    expect(show).toHaveBeenCalledWith(program);
    expect(pages.recording.opened).toEqual([program]);
  });

  it('leads to the folder of the database', async () => {
    // Must come first: the handler asks the shared database manager, which has no path until the
    // initialization below.
    expect(await ask('system:open-data-folder')).toEqual(failure('数据库未初始化'));
    const folder = path.join(pages.folder, 'database');
    mkdirSync(folder);
    await getDatabaseManager().initialize(path.join(folder, 'zezar.db'));
    expect(await ask('system:open-data-folder')).toEqual(SUCCESS);
    expect(pages.recording.opened).toEqual([folder]);

    // The system reports a failed opening by resolving to a text, not by rejecting. Both channels
    // that open folders have to notice the text and answer it as their error.
    vi.spyOn(pages.recording.shell.system, 'openPath').mockResolvedValue('没有文件管理器');
    expect(await ask('system:open-data-folder')).toEqual(failure('没有文件管理器'));
    expect(console.error).toHaveBeenCalledWith('打开数据文件夹失败:', expect.any(Error));
    expect(await ask('system:open-path', folder)).toEqual(failure('没有文件管理器'));
    // The manager is shared across the module, so the database is closed again and does not stay
    // open for later tests.
    getDatabaseManager().close();
  });
});

describe('reading a picture', () => {
  it.each([
    ['a.JPG', 'jpeg'],
    ['b.webp', 'webp'],
  ])('%s', async (name, type) => {
    // Checks that the type comes from the extension, in either case, and that jpg becomes the
    // proper image/jpeg.
    expect(await ask('system:read-image-as-base64', place(name))).toBe(`data:image/${type};base64,AQID`);
  });

  // The first picture has an accepted type but is too large; the second is tiny but of a type that
  // is not accepted.
  it.each([
    ['a.png', 12 * 1024 * 1024, '图片文件过大'],
    ['a.svg', 3, '仅支持 jpg/jpeg/png/gif/bmp/webp 图片'],
  ])('%s of %i bytes fails', async (name, size, reason) => {
    const answer = ask('system:read-image-as-base64', place(name, size));
    // This channel rejects where its neighbours answer a failure value, so the page has to catch
    // it.
    await expect(answer).rejects.toThrow(`读取图片文件失败: ${reason}`);
  });
});

describe('checking for updates', () => {
  const { releaseFeed: API, latestRelease: LATEST, releases: LIST } = PROJECT;
  const page = (version: string) => `${LIST}/tag/${version}`;
  const redirect = (location: string) => new Response(null, { status: 302, headers: { location } });

  /** What the network answers, by address. */
  let answers: Record<string, () => Response>;
  // Records the requests in order, which lets the tests check that the release page is asked
  // second, or not at all.
  let asked: [url: string, options?: RequestInit][];
  beforeEach(() => {
    // Keeps the expected warnings out of the output and makes them countable.
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    answers = {};
    asked = [];
    pages.recording.program.version = '2.4.0';
    vi.spyOn(pages.recording.shell.network, 'fetch').mockImplementation(async (url, options) => {
      asked.push([String(url), options]);
      const answer = answers[String(url)];
      // An address without a prepared answer behaves like a lost connection, so a test lists just
      // the addresses that are to work.
      if (!answer) throw new Error('offline');
      return answer();
    });
  });

  type Feed = Partial<Record<'tag_name' | 'name' | 'html_url' | 'published_at', string>>;

  // The first row needs a comparison by numbers: 2.10.0 is newer than 2.4.0, though as text it
  // would sort before it. The second takes the version from the name and drops the beta ending,
  // which leaves 2.4.0, equal to the running version and thus no update.
  it.each<[Feed, string, boolean]>([
    [{ tag_name: 'v2.10.0', html_url: page('v2.10.0'), published_at: '2026-01-02' }, '2.10.0', true],
    [{ tag_name: '', name: '2.4.0-beta.1' }, '2.4.0', false],
  ])('reads the feed: %j', async (release, latestVersion, hasUpdate) => {
    answers[API] = () => Response.json(release);
    expect(await ask('system:check-for-updates')).toEqual({
      success: true,
      data: {
        currentVersion: '2.4.0',
        latestVersion,
        hasUpdate,
        downloadUrl: release.html_url ?? LIST,
        publishedAt: release.published_at ?? '',
        source: 'github-api',
      },
    });
    // A usable feed ends the search; the release page must not be asked as well.
    expect(asked).toHaveLength(1);
    expect(asked[0]?.[1]?.headers).toMatchObject({ 'User-Agent': 'Zezar/2.4.0' });
  });

  // The last column counts warnings. A refusal by status goes on to the release page quietly,
  // while an answer without a version or a failed connection is warned about once.
  it.each([
    ['says no', () => new Response('', { status: 404 }), 0],
    ['names no version', () => Response.json({}), 1],
    ['can not be reached', undefined, 1],
  ])('follows the page of the latest release when the feed %s', async (_name, feed, warnings) => {
    if (feed) answers[API] = feed;
    // The location has no host, yet a full address is expected as downloadUrl, so it must be
    // resolved against the address that was asked.
    answers[LATEST] = () => redirect('/zezar/releases/tag/v2.4.1');
    expect(await ask('system:check-for-updates')).toEqual({
      success: true,
      data: {
        currentVersion: '2.4.0',
        latestVersion: '2.4.1',
        hasUpdate: true,
        downloadUrl: page('v2.4.1'),
        publishedAt: '',
        source: 'github-release-page',
      },
    });
    // The version is read from the redirect itself. Following it would lose the location header,
    // and HEAD spares the body.
    expect(asked[1]?.[1]).toMatchObject({ method: 'HEAD', redirect: 'manual' });
    expect(console.warn).toHaveBeenCalledTimes(warnings);
  });

  // The feed has no answer in these cases, so the second request decides the outcome. Its error is
  // the one that the page sees.
  it.each([
    [
      () => new Response('', { status: 200 }),
      'Unexpected status 200 while resolving latest release redirect',
    ],
    [() => redirect(LIST), 'Failed to parse latest version from release redirect URL'],
    [
      () => {
        // An error of this name is what fetch rejects with when AbortSignal.timeout runs out; it
        // is expected to be reworded, while other errors keep their message, as 'offline' does.
        throw new DOMException('', 'TimeoutError');
      },
      'Timeout while resolving latest release redirect',
    ],
    [undefined, 'offline'],
  ])('tells why it failed, and the running version', async (answer, error) => {
    if (answer) answers[LATEST] = answer;
    expect(await ask('system:check-for-updates')).toEqual({
      success: false,
      error,
      data: {
        currentVersion: '2.4.0',
        latestVersion: '',
        hasUpdate: false,
        downloadUrl: LIST,
        publishedAt: '',
        source: 'github-release-page',
      },
    });
  });

  // The running version is given as the latest and the download address stays empty, because the
  // store does the updating.
  it('asks nobody when the store updates the program', async () => {
    pages.recording.program.isStorePackage = true;
    expect(await ask('system:check-for-updates')).toEqual({
      success: true,
      data: {
        currentVersion: '2.4.0',
        latestVersion: '2.4.0',
        hasUpdate: false,
        managedByStore: true,
        downloadUrl: '',
        publishedAt: '',
        source: 'microsoft-store',
      },
    });
    expect(asked).toEqual([]);
  });
});
