/*
 * Tests how unsaved edits are kept, handed back, cleared, set aside when damaged and refused when
 * invalid. The tests go through ExternalFileService, so the rules of the service and of the draft
 * store are checked together. Where the state on disk matters, they look into the draft folder,
 * which holds a single file at that point.
 */
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, expect, it, vi } from 'vitest';
import { MB } from '../../../common/byteSizes';
import type { ExternalDraft } from '../../../common/types/files/externalFile';
import { installShell } from '../../shell';
import { createRecordingShell } from '../../shell/recording/RecordingShell';
import { ExternalFileService } from './ExternalFileService';
import { useTestFiles } from './testFiles';

const files = useTestFiles();
afterEach(() => vi.restoreAllMocks());

const draft = (token: string, text = 'unsaved'): ExternalDraft => ({
  token,
  baseRevision: 'abc',
  format: 'markdown',
  text,
});
/**
 * With an empty folder this names a file that doesn't exist, so the reading that follows fails.
 */
const onlyDraft = () => path.join(files.drafts, readdirSync(files.drafts)[0] ?? 'missing');

it('hands a draft back after a new start, until it is cleared with its own token', () => {
  const file = files.open('a.md', 'old');
  expect(files.service.stageDraft(file, draft('1'))).toEqual({ token: '1' });
  // The relative path resolves to the same file, so this draft replaces the first one instead of
  // lying next to it.
  files.service.stageDraft(path.relative(process.cwd(), file), draft('2', '更新'));
  // Token 1 is outdated by now, so draft 2 has to survive this.
  files.service.clearDraft(file, '1');

  // Stands for a new start: only the folder is shared. The file must be allowed again, as each
  // service keeps its own list.
  const next = new ExternalFileService(files.drafts);
  next.allow(file);
  expect(next.read(file)).toMatchObject({
    raw: 'old',
    draft: { ...draft('2', '更新'), path: file, savedAt: expect.any(Number) },
  });
  // Windows has no such permission bits.
  if (process.platform !== 'win32') expect(statSync(onlyDraft()).mode & 0o777).toBe(0o600);
  next.clearDraft(file, '2');
  // Clearing a draft that has gone must not fail.
  next.clearDraft(file, '2');
  expect(next.read(file)).toMatchObject({ draft: null });
});

it('keeps drafts with the data of the user', () => {
  const dataFolder = path.join(files.folder, 'data');
  files.service = new ExternalFileService();
  // Installed after the service is made: the data folder is looked up when a draft is staged, not
  // before.
  installShell(createRecordingShell(dataFolder).shell);
  files.service.stageDraft(files.open('a.md'), draft('1'));
  installShell();
  expect(readdirSync(path.join(dataFolder, 'external-file-drafts'))).toEqual([
    expect.stringMatching(/^[0-9a-f]{64}\.json$/),
  ]);
});

// One case for each check on reading: the JSON doesn't parse, the path inside is another one, or
// the text is missing.
it.each([
  ['cut off', (text: string) => text.slice(0, 20)],
  ['of another file', (text: string) => text.replace('a.md', 'b.md')],
  ['without its text', (text: string) => text.replace('"text"', '"lost"')],
])('sets a damaged draft aside (%s), and the file opens', (_, damage) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const file = files.open('a.md', 'old');
  files.service.stageDraft(file, draft('1'));
  const damaged = damage(readFileSync(onlyDraft(), 'utf8'));
  writeFileSync(onlyDraft(), damaged);

  const read = files.service.read(file);
  expect(read).toMatchObject({ raw: 'old', draft: null });
  const kept = onlyDraft();
  expect(kept).toMatch(/\.json\.corrupt-\d+$/);
  expect(read).toHaveProperty('draftError', `恢复草稿已损坏，已另存为 ${kept}`);
  expect(readFileSync(kept, 'utf8')).toBe(damaged);
  // The first read moved the damaged file away, so the second one finds no draft and has nothing
  // to report.
  expect(files.service.read(file)).not.toHaveProperty('draftError');
});

/** As a page with a fault would send it. */
const note = JSON.parse(JSON.stringify(draft('2')));
/**
 * The scene is added by each case, with one of its two required parts missing.
 */
const board = { token: '2', baseRevision: '', format: 'whiteboard' };
// The wrong format is refused by the service, the others by the store. The large text has 28 MB of
// characters at 3 bytes each in UTF-8, so 84 MB against a limit of 80: bytes count, not
// characters.
it.each([
  ['a.md', '草稿与文件类型不匹配', { ...note, format: 'text' }],
  ['a.md', '草稿数据无效', { ...note, token: '' }],
  ['a.md', '草稿数据无效', { ...note, baseRevision: undefined }],
  ['a.md', '文本草稿无效', { ...note, text: undefined }],
  ['a.md', '草稿超过大小限制', { ...note, text: '字'.repeat(28 * MB) }],
  ['a.excalidraw', '白板草稿不完整', { ...board, scene: { elements: [] } }],
  ['a.excalidraw', '白板草稿不完整', { ...board, scene: { files: {} } }],
])('refuses a draft of %s with "%s", and the last one stays', (name, message, refused) => {
  const file = files.open(name, '{"elements":[]}');
  const last: ExternalDraft = name.endsWith('.md')
    ? draft('1')
    : { token: '1', baseRevision: '', format: 'whiteboard', scene: { elements: [], files: {} } };
  // Staged first, to show that a refusal comes before anything is written.
  files.service.stageDraft(file, last);
  expect(() => files.service.stageDraft(file, refused)).toThrow(message);
  expect(files.service.read(file)).toMatchObject({ draft: last });
});
