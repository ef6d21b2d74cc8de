/*
 * Runs the cloud backup service against a real backup writer, a test database and WebDAV test
 * servers of several kinds. The tests share a settable clock, `now`, and a `service` that
 * `restart` replaces, so what is seen after a restart has come from the stored list and not from
 * memory. Targets go in through `save` and are read back through `targets`. The remote tests
 * compare the server's folder and the proxy's record of writes with the outcomes the service
 * stores. The last test replaces the archive writer by one that fails, to follow the hourly check
 * over several days.
 */
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { HOUR_MS } from '../../../common/durations';
import type { CloudBackupInput } from '../../../common/types/files/backup';
import { useBuiltWorker } from '../../../tests/support/buildWorker';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import { useTestDatabase } from '../../dao/testDatabase';
import { useTestPages } from '../../ipc/testPages';
import { getInstance as getDeviceIdManager } from '../../utils/DeviceIdManager';
import { BackupService } from './BackupService';
import { CloudBackupService } from './CloudBackupService';

const ACCOUNT = { baseUrl: 'https://dav.example/dav', username: 'me', password: 'app password' };

const backups = new BackupService(useTestDatabase(useBuiltWorker('core/dao/database/quickCheckWorker.ts')));
let now = 0;
let service: CloudBackupService;
const pages = useTestPages(() => {
  // This moment comes back in archive names as 2030-01-02T03-04-05-678Z, milliseconds included.
  now = Date.UTC(2030, 0, 2, 3, 4, 5, 678);
  restart();
});
afterEach(() => vi.useRealTimers());

const listFile = () => path.join(pages.folder, 'cloud-backups.json');

/**
 * The clock is handed over as a closure, so a test can change `now` later without making a new
 * service.
 */
function restart(): void {
  service = new CloudBackupService(backups, () => now);
}

function targets() {
  const config = service.getConfig();
  return (config.success && config.data?.targets) || [];
}

/**
 * A saved target goes to the end of the list, an edited one too, so the last id is that of the
 * target just saved.
 */
function save(input: CloudBackupInput): string {
  service.saveTarget(input);
  return targets().at(-1)?.id ?? '';
}

describe('the list', () => {
  it('is stored cleaned, and shows its passwords to nobody', () => {
    // The extra slashes and spaces are there to be cleaned off, and the blank name gives way to
    // the default one.
    const first = save({ ...ACCOUNT, baseUrl: 'HTTPS://a.example/dav// ', username: ' me ', name: ' ' });
    const second = save({ ...ACCOUNT, rootPath: 'backups//daily/', name: '家里', auto: true });
    // Without a password in the input the stored one has to survive, which `hasPassword` shows
    // below. The edit also moves this target behind the second.
    save({ id: first, baseUrl: 'HTTPS://a.example/dav/', username: 'me' });
    restart();

    const shared = { username: 'me', hasPassword: true };
    const defaults = { name: '备份网盘', rootPath: '/Zezar-backups/', auto: false };
    expect(targets()).toEqual([
      {
        ...shared,
        id: second,
        name: '家里',
        baseUrl: ACCOUNT.baseUrl,
        rootPath: '/backups/daily/',
        auto: true,
      },
      { ...shared, ...defaults, id: first, baseUrl: 'HTTPS://a.example/dav' },
    ]);
    expect(readFileSync(listFile(), 'utf8')).not.toContain(ACCOUNT.password);
    // The mask drops the file-type bits and leaves the permissions: read and write for the owner,
    // nothing for others. Windows has no such bits to compare.
    if (process.platform !== 'win32') expect(statSync(listFile()).mode & 0o777).toBe(0o600);
    service.removeTarget(second);
    restart();
    expect(targets()).toMatchObject([{ id: first }]);
  });

  // Each row spoils one field of an account that is otherwise accepted, so the refusal can only
  // come from that field. A missing password is refused here because no earlier target can supply
  // one.
  it.each([
    [{ baseUrl: ' https://a.example' }, '请填写完整的'],
    [{ baseUrl: 'ftp://a.example' }, '请填写完整的'],
    [{ username: ' ' }, '请填写完整的'],
    [{ password: '' }, '请填写完整的'],
    [{ password: undefined }, '请填写完整的'],
    [{ rootPath: 'a/../b' }, '备份文件夹不能包含 ..'],
  ])('refuses %j', (change, error) => {
    expect(() => save({ ...ACCOUNT, ...change })).toThrow(error);
  });

  // Three kinds of damage: JSON that breaks off, JSON that is no list, and a list with an entry
  // that is no target. After a new target has been saved, the old text must still be found under a
  // `.corrupt.` name.
  it.each(['[{"id":', '{}', '[null]'])('begins empty and keeps a file that holds %s', async (damaged) => {
    writeFileSync(listFile(), damaged);
    restart();
    await expect(service.run()).rejects.toThrow('请先添加备份网盘');
    save(ACCOUNT);
    const aside = readdirSync(pages.folder).find((name) => name.includes('.corrupt.')) ?? '';
    expect(readFileSync(path.join(pages.folder, aside), 'utf8')).toBe(damaged);
  });
});

describe.each(WEBDAV_SERVERS)('backups to %s', (kind) => {
  const dav = useWebDav(kind);
  const listRemote = (folder = 'Zezar-backups') => readdirSync(path.join(dav.folder, folder)).sort();
  // These names carry a day but no time. They have the prefix and ending that `prune` looks for,
  // yet `list` would not read them as archives.
  const ownName = (day: number) => `Zezar-${getDeviceIdManager().getDeviceId()}-2029-01-0${day}.zip`;

  it('send one archive to all targets, each with its own outcome, and fetch it again', async () => {
    const refused = save({ ...dav.account, password: 'wrong' });
    const accepted = save({ ...dav.account, rootPath: '备份/每 天' });
    const writeArchive = vi.spyOn(backups, 'writeArchive');
    // Not awaited on purpose: `run` sets its busy flag before its first await, so the three calls
    // below meet a backup in progress.
    const running = service.run();
    expect(() => save(dav.account)).toThrow('正在备份，请完成后再修改网盘');
    expect(() => service.removeTarget(refused)).toThrow('正在备份，请完成后再移除网盘');
    await expect(service.run()).rejects.toThrow('正在备份，请稍候');

    const error = expect.stringContaining('用户名或密码错误');
    expect(await running).toEqual({
      success: false,
      error: '部分网盘备份未完成，已保留其他网盘的成功备份',
      data: [
        { id: refused, success: false, error },
        { id: accepted, success: true },
      ],
    });
    // A single call for two targets proves that the archive is made once and shared.
    expect(writeArchive.mock.calls).toEqual([[expect.any(String), { portable: true }]]);
    const [lastFile = ''] = listRemote('备份/每 天');
    expect(lastFile).toMatch(/^Zezar-.+-2030-01-02T03-04-05-678Z-[0-9a-f]{6}\.zip$/);
    restart();
    expect(targets()).toMatchObject([{ error }, { lastSuccess: now, lastFile, error: '', warning: '' }]);

    const own = getDeviceIdManager().getDeviceId();
    await expect(service.downloadLatest(refused, own)).rejects.toThrow('用户名或密码错误');
    // No answer has been queued for the save dialog yet, so this download ends as cancelled.
    expect(await service.downloadLatest(accepted, own)).toEqual({ success: true, cancelled: true });
    const filePath = path.join(pages.folder, 'fetched.zip');
    pages.recording.dialogs.saveAnswers.push(filePath);
    expect(await service.downloadLatest(accepted, own)).toEqual({
      success: true,
      data: { filePath, isOlder: false },
    });
    expect(readFileSync(filePath, 'utf8')).toBe(dav.read(`备份/每 天/${lastFile}`));
  });

  it('are found on a new computer, apart for each, and without what was sent by half', async () => {
    const id = save(dav.account);
    // Nothing has been sent, so the remote folder does not exist; that counts as no backups and
    // not as an error.
    expect(await service.findLatest(id)).toEqual([]);
    // The computer id used below has a hyphen of its own, so reading the name must not stop at the
    // first hyphen after `Zezar-`.
    const nameOf = (computer: string, day: number) =>
      `Zezar-${computer}-2029-01-0${day}T03-04-05-678Z-0a1b2c.zip`;
    const archive = await backups.writeArchive(path.join(pages.folder, 'archive.zip'));
    for (const day of [1, 2])
      dav.write(`Zezar-backups/${nameOf('1a2b3c4d-old1', day)}`, readFileSync(archive));
    // The newest archive of the old computer is cut short. `findLatest` goes by names and still
    // shows day 3, while the download has to fall back to day 2.
    dav.write(`Zezar-backups/${nameOf('1a2b3c4d-old1', 3)}`, 'PK half');
    dav.write('Zezar-backups/notes.zip', 'x');
    await service.run();

    const isThisComputer = true;
    expect(await service.findLatest(id)).toEqual([
      { computer: getDeviceIdManager().getDeviceId(), isThisComputer, madeAt: now },
      { computer: '1a2b3c4d-old1', isThisComputer: false, madeAt: Date.UTC(2029, 0, 3, 3, 4, 5, 678) },
    ]);
    const filePath = path.join(pages.folder, 'fetched.zip');
    pages.recording.dialogs.saveAnswers.push(filePath);
    expect(await service.downloadLatest(id, '1a2b3c4d-old1')).toMatchObject({ data: { isOlder: true } });
    expect(readFileSync(filePath).equals(readFileSync(archive))).toBe(true);
  });

  it('keep the newest five of this device, and touch nothing else', async () => {
    // Neither may be deleted: the first lacks this device's prefix, the second does not end in
    // `.zip`. The folder made below has a fitting name but is no file.
    const others = ['Zezar-other-2020.zip', `${ownName(0)}.txt`];
    const own = [1, 2, 3, 4, 5, 6].map(ownName);
    for (const name of [...others, ...own, `${ownName(0)}/x`]) dav.write(`Zezar-backups/${name}`, 'x');
    const id = save(dav.account);

    // The refused deletion leaves all six old archives in place. The backup still counts as a
    // success and only gains a warning.
    dav.proxy.fail({ method: 'DELETE' }, 403);
    expect(await service.run()).toEqual({ success: true, data: [{ id, success: true }] });
    expect(targets()[0]?.warning).toMatch(/^备份已完成，旧备份轮换暂未完成：./);
    const first = targets()[0]?.lastFile;
    now = Date.UTC(2020, 0); // a clock that was set back
    await service.run([id]);
    // In the second run seven earlier archives are sorted by name: the one of 2030, then days 6 to
    // 1. The first four stay, days 3, 2 and 1 go, and with the one just sent five remain. Its name
    // of 2020 would sort last, so it survives only because `prune` leaves it out of the sorting.
    const kept = [...others, ownName(0), ...own.slice(3), first, targets()[0]?.lastFile];
    expect(listRemote()).toEqual(kept.sort());
    expect(targets()[0]?.warning).toBe('');
  });

  it('take back an upload that was not confirmed: it may be half an archive', async () => {
    save(dav.account);
    // Both attempts lose their reply, so the client can't know whether the server has stored the
    // file. The DELETE expected below is the clean-up in `upload`.
    dav.proxy.fail({ method: 'PUT', times: 2 }, 'lose-reply');
    expect(await service.run()).toMatchObject({ success: false });
    expect(dav.proxy.writes().map(({ method }) => method)).toEqual(['MKCOL', 'PUT', 'PUT', 'DELETE']);
    expect(listRemote()).toEqual([]);
  });

  it('come once a day, and at once for a new place', async () => {
    save({ ...dav.account, rootPath: 'manual' });
    const id = save({ ...dav.account, auto: true });
    // Counts every PUT so far, not just those of this step. The manual target never adds to it.
    const countAfter = async (hours: number) => {
      now += hours * HOUR_MS;
      await service.runDue();
      return dav.proxy.writes().filter(({ method }) => method === 'PUT').length;
    };
    // A target without a backup is due at once, after 23 hours it is not, and at 24 hours it is
    // again: 1, 1, 2.
    expect([await countAfter(0), await countAfter(23), await countAfter(1)]).toEqual([1, 1, 2]);

    // A new name keeps the record of the last backup, so nothing is sent. A new folder drops that
    // record and makes the target due at once.
    const unchanged = { ...dav.account, id, auto: true, password: undefined };
    save({ ...unchanged, name: '另一个名字' });
    expect(await countAfter(0)).toBe(2);
    save({ ...unchanged, rootPath: 'elsewhere' });
    expect(targets()[1]).not.toHaveProperty('lastFile');
    expect(await countAfter(0)).toBe(3);
  });
});

it('checks at once and each hour, shows at the target that an archive could not be written, and reports it once after days', async () => {
  // Only `setInterval` is faked; `waitFor` and `setImmediate` below need real time to pass.
  vi.useFakeTimers({ toFake: ['setInterval'] });
  const writeArchive = vi.spyOn(backups, 'writeArchive').mockRejectedValue(new Error('no space left'));
  save({ ...ACCOUNT, auto: true });
  const failed = { data: { busy: false, targets: [{ error: 'no space left' }] } };
  const report = vi.fn();
  service.start(report);
  for (const checks of [1, 2, 3, 4]) {
    // The first check comes from `start` itself, the later ones from the timer.
    if (checks > 1) vi.advanceTimersByTime(HOUR_MS);
    // The error is still there from the round before, so in later rounds it is `busy: false` that
    // shows the check has ended.
    await vi.waitFor(() => expect(service.getConfig()).toMatchObject(failed), 30_000);
    expect(writeArchive).toHaveBeenCalledTimes(checks);
    // The report is made after the busy flag has been cleared; this lets the remaining promise
    // callbacks run before the calls are counted.
    await new Promise(setImmediate);
    expect(report).toHaveBeenCalledTimes(checks < 3 ? 0 : 1);
    // The checks fall at 0, 36, 72 and 108 hours after the first failure. The third is the first
    // to report, and the fourth stays silent because the target is already marked.
    now += 36 * HOUR_MS;
  }
  expect(report).toHaveBeenCalledWith(expect.stringContaining('no space left'));
});
