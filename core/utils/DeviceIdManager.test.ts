import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { installShell } from '../shell';
import { createRecordingShell } from '../shell/recording/RecordingShell';
import { DeviceIdManager } from './DeviceIdManager';

const FRESH_ID = /^[0-9a-f]{8}-[0-9a-z]{4}$/;
let root: string;
let folder: string;
let file: string;

beforeEach(() => {
  root = mkdtempSync(path.join(tmpdir(), 'zezar-device-'));
  folder = path.join(root, 'data');
  mkdirSync(folder);
  file = path.join(folder, 'device-id.txt');
  installShell(createRecordingShell(folder).shell);
});
afterEach(() => {
  installShell();
  rmSync(root, { recursive: true, force: true });
});

it('keeps the id for later starts', () => {
  const id = new DeviceIdManager().getDeviceId();
  expect(id).toMatch(FRESH_ID);
  expect(readFileSync(file, 'utf8')).toBe(id);
  expect(new DeviceIdManager().getDeviceId()).toBe(id);
});

it('accepts any stored id that is long enough', () => {
  writeFileSync(file, '  abcdefgh \n');
  expect(new DeviceIdManager().getDeviceId()).toBe('abcdefgh');
  writeFileSync(file, 'abcdefg');
  const id = new DeviceIdManager().getDeviceId();
  expect(id).toMatch(FRESH_ID);
  expect(readFileSync(file, 'utf8')).toBe(id);
});

it('holds its id while it runs, whatever happens to the file', () => {
  const manager = new DeviceIdManager();
  const id = manager.getDeviceId();
  rmSync(file);
  expect(manager.getDeviceId()).toBe(id);
});

it('has an id even where none can be stored', () => {
  rmSync(folder, { recursive: true });
  writeFileSync(folder, 'a file where the folder should be');
  const manager = new DeviceIdManager();
  expect(manager.getDeviceId()).toMatch(FRESH_ID);
  expect(manager.getDeviceId()).toBe(manager.getDeviceId());
});

it.each([
  ['3f9a0c7e-k2p8', '3f9a0c7e'],
  ['-nothing-before', '-nothing'],
])('knows the files of the device %s by %s', (id, short) => {
  writeFileSync(file, id);
  const manager = new DeviceIdManager();
  expect(manager.getShortDeviceId()).toBe(short);
  expect(manager.isOwnFile(`changes_${short}_1.json`)).toBe(true);
  expect(manager.isOwnFile(`changes-${short}-1.json`)).toBe(true);
  expect(manager.isOwnFile(`changes${short}1.json`)).toBe(false);
});

/** Copies the folder, as users do, and starts there. */
function moveTo(place: string, computer: string | undefined): Promise<string> {
  const former = folder;
  folder = path.join(root, place);
  cpSync(former, folder, { recursive: true });
  return startOn(computer);
}

async function startOn(computer: string | undefined): Promise<string> {
  installShell(createRecordingShell(folder).shell);
  const manager = new DeviceIdManager(async () => computer);
  const id = await manager.settleDeviceId();
  expect([manager.getDeviceId(), new DeviceIdManager().getDeviceId()]).toEqual([id, id]);
  return id;
}

it('gets an id of its own on another computer, and nowhere else', async () => {
  writeFileSync(file, 'made by an older version');
  const id = await startOn('old');
  expect(id).toBe('made by an older version');
  expect(await moveTo('another disk', 'old')).toBe(id);
  expect(await moveTo('nobody says where', undefined)).toBe(id);

  const other = await moveTo('laptop', 'new');
  expect(other).toMatch(FRESH_ID);
  expect(await moveTo('another disk of the laptop', 'new')).toBe(other);
  expect(await moveTo('back', 'old')).toBe(id);
  expect(await moveTo('laptop again', 'new')).toBe(other);
  expect(await moveTo('third', 'third')).not.toBe(other);
});

it('asks the system only once, and keeps its id when that is installed anew', async () => {
  const id = await startOn('old');
  const ask = vi.fn(async () => 'new');
  expect(await new DeviceIdManager(ask).settleDeviceId()).toBe(id);
  expect(ask).not.toHaveBeenCalled();
});
