/*
 * Checks how account input is laid over a saved configuration, how the configuration survives
 * being written and read again, and how failures are sorted into kinds. The storage tests share
 * one file in the test folder: they write it by hand or through one `ConfigStore`, then open
 * another on it, which stands for a restart of the program.
 */
import { randomBytes } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, it } from 'vitest';
import { useTestPages } from '../../../ipc/testPages';
import { UNREADABLE_SECRET } from '../../../utils/secrets/secureValue';
import { ConfigStore } from './ConfigStore';
import { classifyError } from './classifyError';
import { buildConfigCandidate, DEFAULT_CONFIG, validateConnectionConfig } from './config';

const pages = useTestPages(() => {});
const file = () => path.join(pages.folder, 'v3-sync-config.json');
/**
 * Each call reads the file anew, so nothing can pass from one store to the next except through the
 * disk.
 */
const open = () => new ConfigStore(pages.folder, { lastSyncTime: 0 });

const SAVED = {
  ...DEFAULT_CONFIG,
  baseUrl: 'https://old.example',
  rootPath: '/Old/',
  credentials: { username: 'me', password: 'secret' },
};

it.each([
  [{ rootPath: ' Notes ' }, { rootPath: '/Notes/' }],
  [{ rootPath: ' ', baseUrl: '' }, SAVED],
  [{ baseUrl: ' HTTP://new.example/dav/// ' }, { baseUrl: 'HTTP://new.example/dav' }],
  [{ username: ' you ' }, { credentials: { username: 'you', password: 'secret' } }],
])('lays %j over the saved account', (input, expected) => {
  // `toMatchObject` compares only the named fields; blank text falls back to the saved value,
  // while a new username alone keeps the saved password.
  expect(buildConfigCandidate(SAVED, input)).toMatchObject(expected);
});

it.each([
  [{ username: ' ', password: '' }, '请填写用户名'],
  [{ password: '' }, '请填写应用密码'],
  [{ baseUrl: 'ftp://host' }, 'WebDAV 地址格式不正确'],
])('refuses %j', (input, message) => {
  expect(() => validateConnectionConfig(buildConfigCandidate(SAVED, input))).toThrow(message);
});

it('stores the password encrypted only', () => {
  open().save(SAVED);
  expect(readFileSync(file(), 'utf8')).not.toContain('secret');
  expect(open().config).toEqual(SAVED);
});

it('keeps a password that it cannot read at present', () => {
  writeFileSync(file(), JSON.stringify({ credentials: { username: 'me', passwordEncrypted: 'enc:v9:x' } }));
  open().save({ autoSync: true });
  // The unreadable password loads as empty, which `saveConfig` can't encrypt, so it writes the old
  // ciphertext back instead of dropping it.
  expect(readFileSync(file(), 'utf8')).toContain('enc:v9:x');
  expect(() => validateConnectionConfig(open().config)).toThrow('密钥环');
});

it('takes the password out of the keychain of macOS only while that can be reached', () => {
  const { program, shell } = pages.recording;
  program.platform = 'darwin';
  writeFileSync(file(), JSON.stringify({ credentials: { username: 'me', passwordEncrypted: 'enc:v1:x' } }));
  open().save();
  expect(readFileSync(file(), 'utf8')).toContain('enc:v1:x');
  shell.secureStorage.unlock(randomBytes(32));
  // Opening is enough: the constructor saves at once when the loaded file was in an older form.
  open();
  expect(readFileSync(file(), 'utf8')).not.toContain('enc:v1:x');
});

it('adds widgets once to a list from before they existed, and never against the user', () => {
  open().save({ syncCategories: ['todos'] });
  expect(open().config.syncCategories).toEqual(['todos']);
  // Written by hand, the file lacks the mark that `save` adds, and so counts as older than
  // widgets.
  writeFileSync(file(), JSON.stringify({ syncCategories: ['notes'] }));
  expect(open().config.syncCategories).toEqual(['notes', 'widgets']);
});

it('starts with the defaults beside a broken file', () => {
  writeFileSync(file(), '{"enab');
  expect(open().config).toEqual(DEFAULT_CONFIG);
  expect(readFileSync(file(), 'utf8')).toBe('{"enab');
});

it.each([
  [new Error('WebDAV 认证失败：用户名或密码错误'), 'auth'],
  [new Error('WebDAV 存储空间不足 [PUT /notes/n.md]'), 'quota'],
  [new Error('WebDAV 权限不足 [PUT /网络空间/n.md]。请检查'), 'refused'],
  [new Error('请求传输超时或中断'), 'network'],
  [new Error('WebDAV 连接测试失败: 连接被拒绝'), 'network'],
  [{ statusCode: 502 }, 'server'],
  ['同步锁已损坏', 'unknown'],
  [UNREADABLE_SECRET, 'unknown'],
])('classifies %s', (error, category) => {
  // The order of the rules matters: the third case holds both 网络 and 空间 in its path, yet is
  // `refused` because that rule comes first.
  expect(classifyError(error)).toBe(category);
});
