/*
 * Runs whole passes of the sync engine for two or three test devices against one WebDAV server,
 * breaks something on the way, and checks that no words, names or pictures get lost and that the
 * devices agree in the end. Usually `twoDevices` sets up a common state, then a device edits or
 * the server is spoiled, further passes run, and notes, versions and recorded requests are
 * compared. The server is shared state: tests change its folder directly, behind the devices'
 * backs, while its proxy refuses requests, runs a callback in the middle of one, and records them.
 * The order of the passes is part of most scenarios, as it decides who meets whose changes.
 */
import { readdirSync, rmSync, utimesSync } from 'node:fs';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { describe, expect, it, vi } from 'vitest';
import { DAY_MS } from '../../../common/durations';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { EditorDraftService } from '../notes/EditorDraftService';
import { UNSENT_FILES } from '../unsentWords/UnsentWordsFile';
import { createDevice, scene, syncInTurn, type TestDevice } from './testDevices';

const dav = useWebDav('apache');
const INDEX = '/Zezar/manifest.json';
const readIndex = () => JSON.parse(dav.read(INDEX) ?? '');
/**
 * Goes past the proxy, so the removal appears in no record of requests. Without `force`, `rmSync`
 * throws for a path that does not exist, so a mistyped path cannot pass for a removed file.
 */
const remove = (remotePath: string) => rmSync(path.join(dav.folder, remotePath));

/**
 * The passes must run in this order: `b` has nothing of its own and takes over what `a` has just
 * published. Afterwards both hold the text `n` and the drawing `w`, and 'base' is the common
 * ancestor from which later edits of `n` part.
 */
async function twoDevices() {
  const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
  a.write('n', { title: '计划', tags: '工作', content: 'base' });
  a.write('w', { title: '画板', note_type: 'whiteboard', content: scene() });
  await a.sync();
  await b.sync();
  return [a, b] as const;
}

describe('an index that cannot be used', () => {
  // The damage is wrapped in functions because the table is evaluated while tests are collected.
  // It may only happen once `twoDevices` has filled the server.
  it.each([
    ['is refused', () => dav.proxy.fail({ path: INDEX }, 403), 'WebDAV 权限不足'],
    ['gets no answer', () => dav.proxy.fail({ path: INDEX, times: 3 }, 'drop'), '连接被重置'],
    ['is no JSON', () => dav.write(INDEX, '{"version":3,"fi'), '解析 JSON 失败'],
    ['is of another version', () => dav.write(INDEX, '{"version":2,"files":{}}'), '格式异常或损坏'],
  ])('stops the pass before any write when it %s', async (_, spoil, message) => {
    const [a] = await twoDevices();
    a.write('n', { content: 'edited' });
    // The uploads from the setup must leave the record, or the check for no writes below would
    // find them. It also has to come before `spoil`, which may register a failure with the same
    // proxy.
    dav.proxy.reset();
    spoil();
    const failures: unknown[] = [];
    await expect(a.engine.on('syncError', (error) => failures.push(error)).performSync()).rejects.toThrow(
      message,
    );
    expect(dav.proxy.writes()).toEqual([]);
    // One failure has to be told exactly once through the event, besides the rejection. The engine
    // must also be idle and its lock file gone, since otherwise the next pass would be refused.
    expect([failures.length, a.engine.isSyncing, a.readFile('sync-manifest.lock')]).toEqual([
      1,
      false,
      undefined,
    ]);
  });

  it('tells of a wrong password', async () => {
    const a = await createDevice('a', { ...dav.account, password: 'wrong' });
    await expect(a.sync()).rejects.toThrow('WebDAV 认证失败');
  });
});

describe('a title that gives way becomes a version', () => {
  it.each([{}, { content: 'an edit' }])(
    'when the index was put back to an older state, with %j',
    async (edit) => {
      // Traced for the empty edit: `a` publishes 'renamed', the old index says '计划' again, and `a`
      // cannot tell this from a rename by somebody else. It takes '计划' and keeps 'renamed' as a
      // version. With an edit the same must hold although `a` now has a text of its own to send.
      const [a] = await twoDevices();
      const older = dav.read(INDEX) ?? '';
      a.write('n', { title: 'renamed' });
      await a.sync();
      dav.write(INDEX, older);
      if (edit.content) a.write('n', edit);
      await a.sync();
      expect(a.note('n').title).toBe('计划');
      expect(a.versions('n')).toMatchObject([{ title: 'renamed' }]);
    },
  );

  it.each(['a', 'b'])('when two devices have renamed the note, %s later', async (last) => {
    const [a, b] = await twoDevices();
    // The order of writing decides which title wins, while the passes run as `a`, `b` in both
    // cases. So `devices[0]` is the one whose title gives way: for 'b' that is 'by a', which was
    // published first and therefore becomes a version on both. For 'a' it is 'by b', which was
    // never sent and stays a version on `b` alone.
    const devices = last === 'b' ? [a, b] : [b, a];
    for (const device of devices) device.write('n', { title: `by ${device.name}` });
    await syncInTurn(a, b);
    expect([a.note('n').title, b.note('n').title]).toEqual([`by ${last}`, `by ${last}`]);
    const former = { title: `by ${devices[0]?.name}` };
    expect(b.versions('n')).toMatchObject([former]);
    // Only what was sent can stay on the other device, too.
    expect(a.versions('n')).toMatchObject(last === 'b' ? [former] : []);
  });
});

describe('a server that has lost what a device sent', () => {
  describe.each(['emptied', 'put back to an older copy'])('and was %s', (how) => {
    // The columns are what `a` sends, what it types afterwards, what `b` writes later, and the
    // joined text where both sides can be kept. Titles cannot be joined, so for them the change of
    // `b` is expected on both devices and what `a` had sent must be among its versions.
    it.each([
      ['text', { content: 'base\nfrom a' }, {}, { content: 'base\nfrom b' }, 'base\nfrom a\nfrom b'],
      ['title', { title: 'from a' }, {}, { title: 'from b' }],
      ['title to a text', { title: 'from a' }, {}, { content: 'from b' }],
      ['title to another while typing', { title: 'from a' }, { content: 'more' }, { title: 'from b' }],
    ])('loses no %s', async (_, sent, typed, later, both = '') => {
      const [a, b] = await twoDevices();
      // Taken before `a` sends anything, so writing these two files back puts the index and the
      // text into the same older state. Restoring only one of them would be another case, in which
      // index and text contradict each other.
      const files = [INDEX, '/Zezar/notes/n.md'].map((file) => [file, dav.read(file) ?? ''] as const);
      a.write('n', sent);
      // The second pass finds the text in the index.
      await a.sync();
      await a.sync();
      a.write('n', typed);
      b.write('n', later);
      if (how === 'emptied') dav.reset();
      else for (const [file, content] of files) dav.write(file, content);
      // `b` has to go first. It has never seen what `a` sent and publishes its own change as if
      // nothing had happened, so only `a` can still notice the loss.
      await syncInTurn(b, a);
      const expected = both ? { content: both } : later;
      expect([a.note('n'), b.note('n')]).toMatchObject([expected, expected]);
      if (!both) expect(a.versions('n')).toMatchObject([sent]);
    });
  });

  // A version is due only where something former is lost. 'base\nand more' still contains 'base',
  // and '新计划' with '紧急,工作' still contains '计划' and '工作', so nothing is kept. 'other' no longer
  // contains 'base', and empty tags no longer contain '工作', so the former state becomes a version.
  it.each([
    ['writes on', { content: 'base\nand more' }, []],
    ['writes something else', { content: 'other' }, [{ content: 'base' }]],
    ['adds to the names', { title: '新计划', tags: '紧急,工作' }, []],
    ['renames the note', { title: 'other' }, [{ title: '计划' }]],
    ['takes a tag away', { tags: '' }, [{ tags: '工作' }]],
  ])('may be behind an index that tells no origins: whoever %s', async (_, changes, versions) => {
    const [a, b] = await twoDevices();
    b.write('n', changes);
    await b.sync();
    const index = readIndex();
    const { n } = index.files;
    // Makes sure that there are origins to take away: a change of the text leaves one in the
    // entry, a change of the names one in its `meta`. If none were there, the next step would
    // remove nothing and the test would prove nothing.
    expect([...(n.was ?? []), ...(n.meta.was ?? [])]).toHaveLength(1);
    // `JSON.stringify` leaves out properties that are `undefined`, so the index on the server has
    // no `was` at all, neither for the text nor for the names.
    index.files.n = { ...n, was: undefined, meta: { ...n.meta, was: undefined } };
    dav.write(INDEX, JSON.stringify(index));
    await a.sync();
    expect(a.note('n')).toMatchObject(changes);
    expect(a.versions('n')).toMatchObject(versions);
  });
});

it('takes in a note of which the index says things of another kind', async () => {
  const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
  a.write('n', { content: 'text' });
  await a.sync();
  const index = readIndex();
  // None of these values has the type that a note needs. The text must arrive all the same, and
  // the object given as `note_type` must fall back to 'markdown' instead of reaching the database.
  index.files.n.meta = { title: 5, tags: ['x'], category: {}, note_type: { a: 1 }, extra: 1 };
  dav.write(INDEX, JSON.stringify(index));
  await b.sync();
  expect(b.note('n')).toMatchObject({ content: 'text', note_type: 'markdown' });
});

it('makes the folders above its own', async () => {
  // Nobody has created `a` or `a/b`. A WebDAV server refuses to write into a collection whose
  // parents do not exist, so the engine has to make them from the top down.
  const a = await createDevice('a', { ...dav.account, rootPath: '/a/b/' });
  a.write('n', { content: 'text' });
  await a.sync();
  expect(dav.read('a/b/notes/n.md')).toBe('text');
});

it('does not send again what an earlier attempt at the first filling has sent', async () => {
  const a = await createDevice('a', dav.account);
  // The name has a space on disk and `%20` in the text. Both have to be recognised as the same
  // file, or the picture would count as missing.
  a.putFile('images/my pic.png', 'picture');
  a.write('n', { content: '![](images/my%20pic.png)' });
  a.write('later', { content: 'text' });
  // Together these two keep the index from being published under its own name or any other name
  // that contains 'manifest'. The notes and the picture have gone up by then, but nothing on the
  // server speaks of them.
  dav.proxy.fail({ method: 'PUT', path: INDEX }, 403);
  dav.proxy.fail({ method: 'PUT', path: /manifest/ }, 403);
  await expect(a.sync()).rejects.toThrow('WebDAV 权限不足');
  a.write('later', { content: 'more text' });
  dav.proxy.reset();
  // The new engine remembers nothing, so what was sent must be known from disk. That record is of
  // use only until a commit succeeds, hence the check that `sync-sent.jsonl` is gone.
  await a.restart().performSync();
  // Looks at all requests and not only at writes: `n.md` and the picture must not even be fetched
  // for comparison. The set is there because one file may take several requests.
  const files = dav.proxy.requests.map(({ path }) => path).filter((name) => /\.(md|png)$/.test(name));
  expect([...new Set(files)]).toEqual(['/Zezar/notes/later.md']);
  expect(a.readFile('sync-sent.jsonl')).toBeUndefined();
});

it('sends no text for a new title, as a server may keep half of it', async () => {
  const [a, b] = await twoDevices();
  a.write('n', { title: 'renamed' });
  dav.proxy.fail({ method: 'PUT', path: /n\.md/ }, 'cut-upload');
  await syncInTurn(a, b);
  expect(b.note('n').title).toBe('renamed');
  // The single write is the first upload in `twoDevices`, since the record has not been reset. A
  // second one would mean that the rename had sent the text again and had run into the cut.
  expect(dav.proxy.writes().filter(({ path }) => path.endsWith('n.md'))).toHaveLength(1);
});

describe('a lost index', () => {
  it('is built anew where the server was emptied after a commit had broken off', async () => {
    const [a, b] = await twoDevices();
    a.write('n', { content: 'edited' });
    // Refusing the `MOVE` breaks off the commit, so `a` keeps a snapshot that was never published.
    // The rule is spent after one request, as later passes get through without a reset.
    dav.proxy.fail({ method: 'MOVE' }, 403);
    await expect(a.sync()).rejects.toThrow('权限不足');
    // Now the snapshot that `a` still holds speaks of files that are gone. It cannot simply be
    // published, so the notes have to be sent again.
    dav.reset();
    await syncInTurn(a, b);
    expect(b.note('n')).toMatchObject({ title: '计划', content: 'edited' });
  });

  it('is built anew by a device that lacks the notes, and their titles come back', async () => {
    const [a] = await twoDevices();
    remove(INDEX);
    const fresh = await createDevice('c', dav.account);
    // The files on the server carry an id and a text, but no title or tags. This device can only
    // publish entries without names, and repeating the pass must not turn these gaps into names of
    // their own that would later beat those of `a`.
    await fresh.sync();
    await fresh.sync();
    await fresh.sync();
    await syncInTurn(a, fresh);
    for (const device of [a, fresh]) {
      expect(device.state().notes).toMatchObject({
        n: { title: '计划', tags: '工作' },
        w: { title: '画板' },
      });
    }
    dav.proxy.reset();
    await syncInTurn(a, fresh);
    expect(dav.proxy.writes()).toEqual([]);
  });

  it.each([
    ['notes/n.md', 'from elsewhere', '云端索引缺失且笔记内容不同：n，已保留双方内容'],
    ['settings.json', '{"theme":"other"}', '云端索引缺失且已有设置与本地不同，已保留数据，请恢复云端索引'],
    ['todos.json', '{}', '远端待办必须是数组'],
  ])('is not built over a different %s', async (file, text, message) => {
    const [a] = await twoDevices();
    remove(INDEX);
    dav.write(`Zezar/${file}`, text);
    await expect(a.sync()).rejects.toThrow(message);
    // The second attempt must fail in the same way. If the first had remembered the foreign file
    // as seen, the second would build the index over it and the difference would go unnoticed.
    await expect(a.sync()).rejects.toThrow(message);
    expect([dav.read(INDEX), dav.read(`Zezar/${file}`)]).toEqual([undefined, text]);
  });

  it.each([
    [null, '', ''],
    ['notes/n.md', 'other', 'n.md'],
    ['notes/unknown.md', 'other', '云端笔记列表'],
    ['todos.json', '[{"id":"x"}]', 'todos.json'],
    ['settings.json', '{}', 'settings.json'],
  ])('is restored from a commit that broke off unless a file differs (%s)', async (file, text, name) => {
    const [a, b] = await twoDevices();
    a.write('n', { content: 'edited' });
    dav.proxy.fail({ method: 'MOVE' }, 403);
    await expect(a.sync()).rejects.toThrow('权限不足');
    remove(INDEX);
    if (file) {
      dav.write(`Zezar/${file}`, text);
      await expect(a.sync()).rejects.toThrow(`云端索引缺失且 ${name} 与待提交快照不同`);
      expect(dav.read(INDEX)).toBeUndefined();
    } else {
      await syncInTurn(a, b);
      expect(b.note('n')).toMatchObject({ title: '计划', content: 'edited' });
    }
  });
});

const PICTURE = `images/1798680481277_${'a'.repeat(32)}.png`;
const OTHER_PICTURE = PICTURE.replace('1798', '1799');

describe('a task that fails', () => {
  // A failed task does not reject the pass, unlike an index that cannot be used. The promise
  // resolves, and the failures are listed in its result.
  const errorsOf = async (device: TestDevice) => (await device.engine.performSync()).errorDetails;

  it.each([
    [
      'n',
      'n.md',
      'half',
      '云端正文与同步索引不一致，保留本地内容并等待重试。若一直如此，请在存有“计划”的电脑上编辑它',
    ],
    [
      'w',
      'w.wb',
      '{"elem',
      '云端画布 JSON 损坏，保留本地内容并等待重试。若一直如此，请在存有“画板”的电脑上编辑它',
    ],
    [
      'w',
      'w.wb',
      '{}',
      '云端画布缺少 elements，保留本地内容并等待重试。若一直如此，请在存有“画板”的电脑上编辑它',
    ],
  ])('leaves %s as it is for the file %s "%s", and gets it later', async (id, file, spoiled, error) => {
    const [a, b] = await twoDevices();
    const before = b.note(id);
    a.write(id, { content: scene().replace('[]', '[1]') });
    // A second note in the same pass shows that a spoiled file holds up only its own note.
    a.write('sound', { content: 'sound' });
    await a.sync();
    dav.write(`Zezar/notes/${file}`, spoiled);
    expect(await errorsOf(b)).toEqual([{ fileId: id, error }]);
    expect([b.note(id), b.note('sound').content]).toEqual([before, 'sound']);

    // Mends the file directly, without a new upload or a new index entry. `b` must therefore still
    // regard the note as not fetched, or it would never look at the file again.
    dav.write(`Zezar/notes/${file}`, a.note(id).content);
    await b.sync();
    expect(b.note(id).content).toBe(a.note(id).content);
  });

  it('keeps an edit that is saved during the download', async () => {
    const [a, b] = await twoDevices();
    a.write('n', { content: 'from a' });
    await a.sync();
    // The callback runs while the request for `n.md` is under way, after the pass has looked at
    // the local note. Writing the download over it would lose 'just typed', so the task fails, and
    // the next pass joins both texts and keeps 'from a' as a version.
    dav.proxy.fail({ path: /n\.md/ }, () => b.write('n', { content: 'just typed' }));
    expect(await errorsOf(b)).toMatchObject([{ error: expect.stringContaining('下载期间本地笔记已修改') }]);
    await b.sync();
    expect([b.note('n').content, b.versions('n')[0]?.content]).toEqual(['from a\njust typed', 'from a']);
  });

  it('deletes no note that is written in while its deletion arrives', async () => {
    const [a, b] = await twoDevices();
    a.write('w', { is_deleted: 1 });
    await a.sync();
    // The hook writes a new title in the middle of the pass, when the deletion of `a` is already
    // on its way in. The deletion has to fail for `b`, and the later edit then brings the note
    // back on both devices.
    b.restart({}, { saveTyped: async () => b.write('w', { title: 'just typed' }) });
    expect(await errorsOf(b)).toMatchObject([{ fileId: 'w' }]);
    await syncInTurn(b, a);
    for (const device of [a, b])
      expect(device.note('w')).toMatchObject({ title: 'just typed', is_deleted: 0 });
  });

  it("still knows of the conflict when an upload failed before the server's text was kept", async () => {
    const [a, b] = await twoDevices();
    a.write('n', { content: 'from a' });
    await a.sync();
    b.write('n', { content: 'from b' });
    // Refuses the first request for the file, before `b` could read 'from a'. If the failed pass
    // had noted the entry of `a` as known, the next one would write 'from b' over it and keep no
    // version.
    dav.proxy.fail({ path: /n\.md/ }, 403);
    expect(await errorsOf(b)).toHaveLength(1);
    await b.sync();
    expect(b.versions('n')).toMatchObject([{ content: 'from a' }]);
  });

  it('undoes no rename of another device when its upload fails', async () => {
    const [a, b] = await twoDevices();
    a.write('n', { title: 'renamed', tags: 'new' });
    await a.sync();
    b.write('n', { content: 'from b' });
    // Here only the upload itself fails. If `b` then took the new names for known while its note
    // still had '计划' and '工作', these would look like a later rename and undo the one of `a`.
    dav.proxy.fail({ method: 'PUT', path: /n\.md/ }, 403);
    expect(await errorsOf(b)).toHaveLength(1);
    await syncInTurn(b, a);
    for (const device of [a, b])
      expect(device.note('n')).toMatchObject({ title: 'renamed', tags: 'new', content: 'from b' });
  });

  it('keeps a text whose picture is missing, and fetches the picture later', async () => {
    const [a, b] = await twoDevices();
    a.write('n', { content: `![](${PICTURE})` });
    expect(await errorsOf(a)).toEqual([
      { fileId: 'n', error: `图片在本地和云端均不存在：${PICTURE}（笔记「计划」）` },
    ]);
    a.putFile(PICTURE, 'picture');
    await a.sync();
    remove(`Zezar/${PICTURE}`);
    // The note counts as downloaded and is listed as an error at once: the text is worth having
    // without its picture. The next passes have only the picture left to fetch, which is why their
    // message differs.
    expect(await b.engine.performSync()).toMatchObject({
      downloaded: 1,
      errorDetails: [{ error: `正文已下载，图片或附件待补全：图片下载不完整：${PICTURE}` }],
    });
    const missing = [{ error: `图片或附件仍待补全：图片下载不完整：${PICTURE}` }];
    expect(await errorsOf(b)).toMatchObject(missing);
    // A network that wants a login answers so.
    dav.write(`Zezar/${PICTURE}`, '<!DOCTYPE html><title>Wi-Fi</title>');
    expect(await errorsOf(b)).toMatchObject(missing);
    dav.write(`Zezar/${PICTURE}`, 'picture');
    await b.sync();
    expect(b.readFile(PICTURE)).toBe('picture');
  });
});

describe('a dead link', () => {
  const dead = (asset: string, owner: string) => `图片在本地和云端均不存在：${asset}（${owner}）`;

  it('leaves its note out of the first filling, and holds the list of todos back', async () => {
    const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
    a.write('n', { title: '计划', content: 'text' });
    a.write('dead', { title: '抄来的', content: `![](${PICTURE})` });
    // An earlier attempt has sent it.
    dav.write('Zezar/notes/dead.md', `![](${PICTURE})`);
    const { id } = a.todos.create({ sync_id: 't', content: '买菜', description: `![](${OTHER_PICTURE})` });
    const errorDetails = [
      { fileId: 'dead', error: dead(PICTURE, '笔记「抄来的」') },
      { fileId: 'global_todos', error: dead(OTHER_PICTURE, '待办「买菜」') },
    ];
    expect(await a.engine.performSync()).toMatchObject({ success: false, errors: 2, errorDetails });
    await b.sync();
    expect([Object.keys(b.state().notes), b.state().todos]).toEqual([['n'], {}]);
    expect((await a.engine.performSync()).errorDetails).toEqual(expect.arrayContaining(errorDetails));

    // Two ways to mend a dead link: the file turns up, or the text no longer names it.
    a.putFile(PICTURE, 'picture');
    a.todos.update(id, { description: '' });
    await syncInTurn(a, b);
    expect(b.state()).toEqual(a.state());
    expect(b.note('dead').title).toBe('抄来的');
  });

  it('fails nothing that names a file of elsewhere, as the text of a README does', async () => {
    const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
    const content = '![logo](images/logo.png) ![](attachments/film.mp4)';
    a.write('n', { content });
    a.todos.create({ sync_id: 't', content: '买菜', description: content });
    await syncInTurn(a, b);
    expect(b.state()).toEqual(a.state());
    expect(b.note('n').content).toBe(content);
  });

  it('fails nothing inside code, where a file that is here still goes up', async () => {
    const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
    a.putFile('images/here.png', 'picture');
    // Inside code a reference may be a mere example, so the two missing files raise no error.
    // `here.png` exists on this device, though, and is sent just in case, as `b` must be able to
    // read it.
    a.write('n', {
      content: '```md\n![](images/gone.png)\n```\n`![](images/here.png) [](attachments/gone.pdf)`',
    });
    await a.sync();
    await b.sync();
    expect(b.readFile('images/here.png')).toBe('picture');
    a.write('n', { content: `${a.note('n').content}\nmore` });
    await syncInTurn(a, b);
    expect(b.note('n').content).toContain('more');
  });
});

describe('a file on the server that the index does not describe', () => {
  it('is not overwritten when it arrives while attachments go up', async () => {
    const [a, b] = await twoDevices();
    a.putFile('attachments/big.pdf', 'file');
    a.write('n', { content: '[big](attachments/big.pdf)' });
    b.write('n', { content: 'from b' });
    // Without a version to name, the write has no condition.
    const justWritten = new Date(Date.now() + 60_000);
    // Apache gives only a weak ETag to a file that has just been modified, and such a tag cannot
    // serve for `If-Match`. A time one minute ahead keeps it so for the whole test.
    utimesSync(path.join(dav.folder, 'Zezar/notes/n.md'), justWritten, justWritten);
    // `b` runs a full pass while the attachment of `a` is going up, so 'from b' arrives after `a`
    // has looked at the file. Only the second look in `uploadNote`, after the files and before the
    // text, can notice it.
    dav.proxy.fail({ method: 'PUT', path: /attachments/ }, () => b.sync());
    await a.engine.performSync().catch(() => undefined);
    await syncInTurn(a, b);
    expect(b.note('n').content).toBe('[big](attachments/big.pdf)\nfrom b');
    expect(a.versions('n')).toMatchObject([{ content: '[big](attachments/big.pdf)' }]);
  });

  // No index entry describes `x`, so the age of the local note decides. Created in 2020, it is
  // older than a deletion is remembered, so the file may be a leftover: it is replaced and kept as
  // a version. Without a date the note is new, and an index that names the file may still come, so
  // the upload fails and the file stays.
  it.each([
    ['may have outlived its deletion', '2020-01-01 00:00:00', 0, 'mine'],
    ['is too young for that', undefined, 1, 'left there'],
  ])('of a note that %s', async (_, created_at, errors, onServer) => {
    const [a] = await twoDevices();
    a.write('x', { content: 'mine', ...(created_at && { created_at }) });
    dav.write('Zezar/notes/x.md', 'left there');
    expect(await a.engine.performSync()).toMatchObject({ errors });
    expect(dav.read('Zezar/notes/x.md')).toBe(onServer);
    expect(a.versions('x')).toMatchObject(errors ? [] : [{ content: 'left there' }]);
  });
});

describe('a text that no device publishes any more', () => {
  it('holds up nobody for longer than an hour where two devices have broken off a filling', async () => {
    const [a, b] = await twoDevices();
    // Each device has one change that the other lacks, and the server holds both files but no
    // index. So `a` is stopped by the drawing of `b`, and `b` by the text of `a`, and neither
    // could ever go first.
    const drawn = scene().replace('[]', '["b"]');
    a.write('n', { content: 'from a' });
    b.write('w', { content: drawn });
    dav.reset();
    dav.write('Zezar/notes/n.md', 'from a');
    dav.write('Zezar/notes/w.wb', drawn);
    await expect(a.sync()).rejects.toThrow('笔记内容不同：w');
    await expect(b.sync()).rejects.toThrow('笔记内容不同：n');
    // Only the clock of `a` moves on. The hour counts from its failed attempt above, so the time
    // of that first sight must outlast the restart.
    a.restart({}, { now: () => Date.now() + 61 * 60_000 });
    await syncInTurn(a, b);
    for (const device of [a, b])
      expect([device.note('n').content, device.note('w').content]).toEqual(['from a', drawn]);
  });

  it.each(['n', 'x'])('gives way to the note %s after an hour, and becomes a version', async (id) => {
    const [a, b] = await twoDevices();
    const path = `Zezar/notes/${id}.md`;
    a.write(id, { content: 'from a' });
    dav.write(path, 'stray');
    // The sight at minute 0 starts the hour. At 59 minutes the file must still be respected, at 61
    // it may be replaced. `n` has an index entry that does not match the stray text, `x` has none
    // at all.
    for (const minutes of [0, 59]) {
      a.restart({}, { now: () => Date.now() + minutes * 60_000 });
      expect(await a.engine.performSync()).toMatchObject({ errors: 1 });
      expect(dav.read(path)).toBe('stray');
    }
    a.restart({}, { now: () => Date.now() + 61 * 60_000 });
    await syncInTurn(a, b);
    expect([b.note(id).content, a.versions(id)[0]?.content]).toEqual(['from a', 'stray']);
  });
});

it('keeps a drawing whose file was written over before any other device had fetched it', async () => {
  const [a, b] = await twoDevices();
  b.write('w', { content: scene().replace('[]', '["b"]') });
  // Only `b` runs, so `a` never gets the drawing with "b". Once the file is written over, `b` is
  // the only one who still has it and has to keep it as a version.
  await syncInTurn(b);
  dav.write('Zezar/notes/w.wb', scene().replace('[]', '["c"]'));
  await syncInTurn(a, b);
  expect(b.note('w').content).toContain('["c"]');
  expect(b.versions('w')).toMatchObject([{ content: scene().replace('[]', '["b"]') }]);
});

describe('a hostile server', () => {
  it('takes no text away by going back to an older state', async () => {
    const [a, b] = await twoDevices();
    const older = dav.read(INDEX) ?? '';
    a.write('n', { content: 'newer' });
    await syncInTurn(a, b);
    // An ordinary update leaves no version behind. This makes sure that the version found at the
    // end stems from the step back and not from the first exchange.
    expect(b.versions('n')).toEqual([]);
    dav.write(INDEX, older);
    dav.write('Zezar/notes/n.md', 'base');
    await b.sync();
    expect([b.note('n').content, b.versions('n')[0]?.content]).toEqual(['base', 'newer']);
  });

  it.each([
    ['../../private', '.md'],
    ['%2e%2e%2f%2e%2e%2fprivate', '.md'],
    ['..\\..\\private', '.md'],
    ['x', '/../../../private.md'],
  ])('does not lead out of the folder with the entry %s%s', async (id, ext) => {
    const [a] = await twoDevices();
    // Lies beside `Zezar`, two levels above the notes: `Zezar/notes/../../private.md` would lead
    // here. The rows try this plainly, percent-encoded, with backslashes, and through the
    // extension, and no request may even ask for the file.
    dav.write('private.md', 'not for the others');
    const index = readIndex();
    index.files[id] = { v: 1, h: 'unknown', d: 0, t: 5000, ext };
    dav.write(INDEX, JSON.stringify(index));
    dav.proxy.reset();
    await a.sync();
    expect(dav.proxy.requests.filter((request) => request.path.includes('private'))).toEqual([]);
    expect(Object.keys(a.state().notes).sort()).toEqual(['n', 'w']);
  });
});

describe('the commit', () => {
  it('drops entries without a file and old deletions, and finds a file under the other extension', async () => {
    const [a] = await twoDevices();
    const index = readIndex();
    const daysAgo = (days: number) => ({ v: 1, h: 'x', d: 1, t: Date.now() - days * 86_400_000 });
    const live = { v: 1, h: 'x', d: 0, t: 5000, ext: '.md' };
    // 'constructor' is also the name of a property that plain objects inherit, so entries must be
    // looked up as own properties only. Its entry says '.md' while the file is a '.wb', and the
    // file decides. 'dangling' has no file under either extension and is dropped.
    Object.assign(index.files, { old: daysAgo(31), young: daysAgo(29), dangling: live, constructor: live });
    dav.write(INDEX, JSON.stringify(index));
    dav.write('Zezar/notes/constructor.wb', scene());
    expect(await a.sync()).toMatchObject({ danglingFileIds: ['dangling'], downloaded: 1 });
    expect(a.note('constructor').note_type).toBe('whiteboard');
    expect(Object.keys(readIndex().files).filter((id) => ['old', 'young', 'dangling'].includes(id))).toEqual([
      'young',
    ]);
  });

  it('tells everybody of a deletion that was made long ago, also one who was away until it was forgotten', async () => {
    const [a, b] = await twoDevices();
    const c = await createDevice('c', dav.account);
    a.write('old', { content: 'old', updated_at: '2020-01-01 00:00:00' });
    await syncInTurn(a, b, c);
    // The note was last changed years ago. If the age of the deletion were counted from this date,
    // its entry would be dropped as outdated before `b` had heard of it.
    a.write('old', { is_deleted: 1, updated_at: '2020-01-02 00:00:00' });
    await syncInTurn(a, b);
    const now = () => Date.now() + 45 * DAY_MS;
    // After 45 days the entry may leave the index, while `c` still has the note as a living one.
    // Its next passes must not publish it as new, but learn of the deletion from the devices that
    // still know of it.
    for (const device of [a, b, c]) device.restart({}, { now });
    a.write('n', { title: 'next commit' });
    await a.sync();
    expect(Object.keys(readIndex().files)).not.toContain('old');

    for (const title of ['one commit', 'another']) {
      await c.sync();
      await b.sync();
      a.write('n', { title });
      await a.sync();
    }
    expect([a, b, c].map((device) => device.note('old').is_deleted)).toEqual([1, 1, 1]);
    dav.proxy.reset();
    await syncInTurn(c, b, a);
    expect(dav.proxy.writes()).toEqual([]);
  });

  it('repairs an index that went back to an older state', async () => {
    const [a, b] = await twoDevices();
    const older = dav.read(INDEX) ?? '';
    a.write('n', { content: 'newer' });
    await a.sync();
    // Only the index goes back, while the file keeps 'newer'. So `a` can see that its text is
    // still there and describes it anew instead of taking the old entry for a change.
    dav.write(INDEX, older);
    await a.sync();
    await b.sync();
    expect([a.note('n').content, b.note('n').content]).toEqual(['newer', 'newer']);
  });

  it('does not overwrite an index that was published meanwhile', async () => {
    const [a, b] = await twoDevices();
    a.write('from-a', { content: 'a' });
    b.write('from-b', { content: 'b' });
    // `b` publishes its index after `a` has read the former one. Committing on top of that would
    // drop the entry 'from-b', so the pass of `a` is rejected and the next one starts from the new
    // index.
    dav.proxy.fail({ method: 'PUT', path: /from-a/ }, () => b.sync());
    await expect(a.sync()).rejects.toThrow('读取后云端内容发生变化');
    await syncInTurn(a, b);
    expect(Object.keys(b.state().notes).sort()).toEqual(['from-a', 'from-b', 'n', 'w']);
    expect(a.state()).toEqual(b.state());
  });

  it.each([
    [
      'the notes have lost their folder',
      () => rmSync(path.join(dav.folder, 'Zezar/notes'), { recursive: true }),
    ],
    [
      'only the index came back',
      () => {
        const index = dav.read('/Zezar/manifest.json') ?? '';
        dav.reset();
        dav.write('/Zezar/manifest.json', index);
      },
    ],
  ])('goes on after %s', async (_, lose) => {
    const [a, b] = await twoDevices();
    lose();
    a.putFile('images/new.png', 'picture');
    a.write('n', { content: 'edited ![](images/new.png)' });
    a.write('new', { content: 'new' });
    a.todos.create({ sync_id: 'new', content: 'new' });
    await syncInTurn(a, b);
    expect(b.note('n').content).toContain('edited');
    expect(b.readFile('images/new.png')).toBe('picture');
    expect(b.state()).toEqual(a.state());
  });

  it('puts a damaged cache aside and goes on', async () => {
    const [a] = await twoDevices();
    a.putFile('sync-manifest.json', '{');
    await a.sync();
    expect(readdirSync(a.folder).filter((name) => name.includes('.corrupt.'))).toHaveLength(1);
  });

  it('sends a preview again only when it has changed, also after a restart', async () => {
    const [a] = await twoDevices();
    const previewsSent = async (picture: string) => {
      a.putFile('images/whiteboard-preview/w.png', picture);
      // A new random title gives the drawing something to sync in each round. Without it no task
      // would run, and the 0 in the middle would say nothing about the preview.
      a.write('w', { title: String(Math.random()) });
      dav.proxy.reset();
      await a.restart().performSync();
      return dav.proxy.writes().filter((request) => request.path.endsWith('.png')).length;
    };
    expect([await previewsSent('1'), await previewsSent('1'), await previewsSent('2')]).toEqual([1, 0, 1]);
  });

  it('collects old pictures that nothing shows, not even a draft or what waits to be sent', async () => {
    const [a] = await twoDevices();
    // Only 'orphan' may go. 'young' is 29 days old instead of 31, the next three are named by a
    // note, a draft and an unsent page, and previews of drawings are left alone here even without
    // a note.
    const images = ['orphan', 'young', 'shown', 'draft', 'waiting', 'whiteboard-preview/gone'].map(
      (name) => `images/${name}.png`,
    );
    for (const image of images) {
      a.putFile(image, 'picture');
      const changed = new Date(Date.now() - (image.includes('young') ? 29 : 31) * 86_400_000);
      utimesSync(path.join(a.folder, image), changed, changed);
    }
    const updates = { content: '![](images/draft.png)' };
    new EditorDraftService(a.manager).stage({ key: 'k', noteId: a.note('n').id, revision: 1, updates });
    a.putFile(UNSENT_FILES.pages, JSON.stringify([{ key: 'timeline', text: 'images/waiting.png', at: 1 }]));
    a.write('n', { content: '![](images/shown.png)' });
    await a.sync();
    // The collection may still be running when the pass has resolved, hence the polling.
    await expect.poll(() => images.filter((image) => !a.readFile(image))).toEqual(['images/orphan.png']);
  });

  it('keeps old pictures while a note that may show them has not arrived', async () => {
    const [a, b] = await twoDevices();
    b.write('other', { content: 'shows it' });
    await b.sync();
    a.putFile('images/old.png', 'picture');
    const changed = new Date(Date.now() - 31 * 86_400_000);
    utimesSync(path.join(a.folder, 'images/old.png'), changed, changed);
    dav.proxy.fail({ method: 'GET', path: /other/ }, 403);
    a.write('n', { content: 'an edit, so that there is an index to commit' });
    expect((await a.engine.performSync()).success).toBe(false);
    // Gives a collection that starts after the pass the chance to run. Checked at once, the
    // picture would still be there even if it were about to be deleted.
    await new Promise(setImmediate);
    expect(a.readFile('images/old.png')).toBeTruthy();
  });
});

describe('the scan', () => {
  it('does not let a device that has lost all its notes delete those of the others', async () => {
    const a = await createDevice('a', dav.account);
    const ids = Array.from({ length: 10 }, (_, index) => `note-${index}`);
    for (const id of ids) a.write(id, { content: id });
    await a.sync();
    for (const id of ids) a.write(id, { is_deleted: 1 });
    const reports: unknown[] = [];
    a.engine.on('disasterPreventionTriggered', (report) => reports.push(report));
    const report = { type: 'local-empty-cloud-full', blocked: 10, cloudActive: 10 };
    // The block has to hold in the second pass too, with a report of its own. If the first had
    // stored the deletions as agreed, the second would carry them out.
    for (const told of [[report], [report, report]]) {
      expect(await a.sync()).toMatchObject({ deleted: 0 });
      expect(reports).toEqual(told);
    }
  });

  it('comes to rest when one setting was changed on both devices in the same second', async () => {
    const [a, b] = await twoDevices();
    // Equal times leave no later change to prefer. Both devices must settle the tie in the same
    // way, or they would swap their values and write again in every pass.
    for (const { engine, name } of [a, b])
      engine.storage.mergeSettingsByKey({ theme: name }, { theme: 1e12 });
    await syncInTurn(a, b);
    dav.proxy.reset();
    await syncInTurn(a, b);
    expect([a.state().settings.theme, dav.proxy.writes()]).toEqual([b.state().settings.theme, []]);
  });

  it('goes on to exchange settings after a pass with the clock a year ahead', async () => {
    const [a, b] = await twoDevices();
    // Only `Date` is faked, so timers and the network go on as usual. The setting gets a time a
    // year ahead, against which any change made with the right clock looks older. The loop below
    // checks that such changes still get through in both directions, also for a key that was never
    // set with the wrong clock.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 365 * DAY_MS });
    a.settings.set('theme', 'chosen with the wrong clock');
    await a.restart().performSync();
    vi.useRealTimers();
    a.restart();
    await syncInTurn(a, b);
    for (const [device, setting] of [
      [b, { theme: 'dark' }],
      [a, { theme: 'light' }],
      [b, { language: 'xx' }],
    ] as const) {
      for (const [key, value] of Object.entries(setting)) device.settings.set(key, value);
      await syncInTurn(a, b);
      for (const { settings } of [a.state(), b.state()]) expect(settings).toMatchObject(setting);
    }
  });

  it('comes to rest beside an earlier edition, which also sends what belongs to its calendar', async () => {
    const [a, b] = await twoDevices();
    const read = b.engine.storage.getAllSettingsWithTimestamps.bind(b.engine.storage);
    // Lets `b` offer the calendar settings in each pass, as the earlier edition does. `a` must
    // neither adopt them nor remove them from the server, since `b` would send them again and the
    // two would never come to rest.
    vi.spyOn(b.engine.storage, 'getAllSettingsWithTimestamps').mockImplementation(() => {
      const { values, timestamps } = read();
      const calendar = { caldav_enabled: '1', caldav_last_sync: '2026-01-01' };
      return {
        values: { ...values, ...calendar },
        timestamps: { ...timestamps, caldav_enabled: 1e12, caldav_last_sync: 1e12 },
      };
    });
    a.settings.set('theme', 'dark');
    await syncInTurn(a, b);
    dav.proxy.reset();
    await syncInTurn(a, b);
    expect(dav.proxy.writes()).toEqual([]);
    expect([b.state().settings.theme, a.settings.get('caldav_enabled')]).toEqual(['dark', null]);
  });

  it('cleans secrets out of the settings on the server', async () => {
    const [a] = await twoDevices();
    dav.write('Zezar/settings.json', '{"ai_api_key":"secret"}');
    await a.sync();
    expect(dav.read('Zezar/settings.json')).not.toContain('secret');
  });
});

describe('the lock', () => {
  // The process id alone does not prove that a lock is held, since ids are used again: with a
  // start time of 0 or another folder the lock is taken over even though the process is alive. A
  // half-written lock tells nothing about its owner and therefore stops the pass.
  it.each([
    ['{"pid":2147483646}', null],
    [`{"pid":${process.pid},"startedAt":0}`, null],
    [`{"pid":${process.pid},"startedAt":${Date.now()},"folder":"of another computer"}`, null],
    [`{"pid":${process.pid},"startedAt":${Date.now()}}`, '同步已在进行中，请等待当前任务完成'],
    ['{"pid":0}', '同步已在进行中，请等待当前任务完成'],
    ['{"pid', '同步锁已损坏'],
  ])('%s gives %s', async (lock, message) => {
    const a = await createDevice('a', dav.account);
    a.putFile('sync-manifest.lock', lock);
    if (message) await expect(a.sync()).rejects.toThrow(message);
    else await a.sync();
    // A lock that stopped the pass must stay exactly as it was, as it may belong to somebody else.
    // One that was taken over is gone once the pass has ended.
    expect(a.readFile('sync-manifest.lock')).toBe(message ? lock : undefined);
  });

  it('is free when the end of the program has cut a pass off, and the next one goes on from there', async () => {
    const a = await createDevice('a', dav.account);
    a.write('n', { content: 'text' });
    const requested = new Promise((resolve) =>
      dav.proxy.fail({ method: 'PUT', path: /n\.md/ }, () => resolve(null)),
    );
    const settled = vi.fn();
    a.engine.performSync().finally(settled);
    await requested;
    // Called while the upload is under way. It has to free the lock at once, and the promise of
    // the pass stays open for good: `settled` would also be called for a rejection.
    a.engine.abandon();
    expect(a.readFile('sync-manifest.lock')).toBeUndefined();
    a.restart();
    await a.sync();
    expect(dav.read('/Zezar/manifest.json')).toContain('"n"');
    expect(settled).not.toHaveBeenCalled();
  });

  it('keeps a second pass out, of this engine and of another', async () => {
    const a = await createDevice('a', dav.account);
    const running = a.sync();
    // The same engine refuses with the short message, which the pattern matches as a whole. The
    // restarted one knows nothing of the running pass and is stopped by the lock file, with the
    // longer message.
    await expect(a.engine.forceFullSync()).rejects.toThrow(/^同步已在进行中$/);
    await expect(a.restart().performSync()).rejects.toThrow('请等待当前任务完成');
    await running;
    await a.sync();
  });
});

it('waits with its writes for another process that has the database', async () => {
  const [a, b] = await twoDevices();
  a.write('n', { content: 'edited' });
  await a.sync();
  const db = b.manager.getDatabase();
  db.pragma('busy_timeout = 0'); // What doesn't wait is refused.
  const other = new Sqlite(db.name);
  const pass = b.sync();
  // Takes the write lock on the database while the pass is still waiting for its first answers.
  // Closing the connection half a second later rolls the open transaction back and frees the
  // database, so the pass has to try its writes again until then.
  other.exec('BEGIN IMMEDIATE');
  setTimeout(() => other.close(), 500);
  await pass;
  expect(b.note('n').content).toBe('edited');
});
