import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { installShell } from '../shell';
import { createRecordingShell } from '../shell/recording/RecordingShell';
import { DeviceIdManager } from './DeviceIdManager';

const FRESH_ID = /^[0-9a-f]{8}-[0-9a-z]{4}$/;
let folder: string;
let file: string;

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-device-'));
  file = path.join(folder, 'device-id.txt');
  installShell(createRecordingShell(folder).shell);
});
afterEach(() => {
  installShell();
  rmSync(folder, { recursive: true, force: true });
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
