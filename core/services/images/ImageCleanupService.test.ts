/*
 * Checks which pictures a scan reports as unused and what deleting them counts, with real files in
 * a temporary folder and a test database. Each test gets a fresh folder and a service whose clock
 * stands still at NOW. Files are given an age against that same clock, so the limits of age can be
 * tested to the day. The images folder has to lie inside userData, since the scan looks for unsent
 * words in the parent of the images folder.
 */
import { existsSync, mkdirSync, mkdtempSync, rmSync, unlinkSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { DAY_MS } from '../../../common/durations';
import { NoteDAO } from '../../dao/NoteDAO';
import { SettingDAO } from '../../dao/SettingDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { EditorDraftService } from '../notes/EditorDraftService';
import { UNSENT_FILES, UnsentWordsFile } from '../unsentWords/UnsentWordsFile';
import { ImageCleanupService } from './ImageCleanupService';

const NOW = Date.parse('2026-03-04T12:00:00Z');

const manager = useTestDatabase();
let userData: string;
let folder: string;
let service: ImageCleanupService;

beforeEach(() => {
  userData = mkdtempSync(path.join(tmpdir(), 'zezar-cleanup-'));
  folder = path.join(userData, 'images');
  mkdirSync(folder);
  service = new ImageCleanupService(manager, folder, () => NOW);
});

afterEach(() => rmSync(userData, { recursive: true, force: true }));

/**
 * The default age of 100 days is well past the 30 that a scan spares, so a picture is old unless a
 * test says otherwise. The name may contain folders. utimesSync takes seconds, hence the division
 * by 1000.
 */
function addImage(name: string, { days = 100, size = 10 } = {}): void {
  const file = path.join(folder, name);
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(file, Buffer.alloc(size));
  utimesSync(file, NOW / 1000, (NOW - days * DAY_MS) / 1000);
}

const findUnused = (days?: number) => service.scanUnusedImages(days).files.map((file) => file.relativePath);

it('spares every picture that something may still show', async () => {
  const notes = new NoteDAO(manager);
  const show = (name: string) => ({ content: `![](images/${name})` });

  notes.create({ title: 'live', ...show('note.png') });
  notes.softDelete(notes.create({ title: 'trashed', ...show('trash.png') }).id);
  new SettingDAO(manager).set('noteHistoryEnabled', true, 'boolean');
  // The history was switched on just before, so the old content, the only text with version.png,
  // is kept as a version.
  notes.update(notes.create({ title: 'rewritten', ...show('version.png') }).id, { content: 'no picture' });
  new TodoDAO(manager).create({ content: 'todo', description: '![](images/todo.png)' });
  const updates = { content: { fileMap: { x: { fileName: 'draft.png' } } } };
  new EditorDraftService(manager).stage({ key: 'k', noteId: 1, revision: 1, updates });
  const text = JSON.stringify({ attachments: [{ path: 'images/unsent.png' }] });
  await new UnsentWordsFile(path.join(userData, UNSENT_FILES.pages)).keep({ key: 'timeline', text, at: 1 });
  // Neither may end the search.
  const db = manager.getDatabase();
  // This JSON breaks off in the middle, and the snapshot below is none at all; the names in them
  // must still count.
  db.exec(`INSERT INTO editor_drafts VALUES ('damaged', '1', 1, '{"content":"damaged.png', 0)`);
  db.exec(`INSERT INTO note_versions (note_id, snapshot, created_at) VALUES (1, 'images/broken.png', 0)`);

  const named = ['note', 'trash', 'version', 'todo', 'damaged', 'broken', 'unsent'];
  for (const name of [...named, 'unused']) addImage(`${name}.png`);
  // The draft names the file without its folder, and that is enough to spare it.
  addImage('whiteboard/draft.png');
  addImage('whiteboard/unused.png');
  expect(findUnused()).toEqual(['images/unused.png', 'images/whiteboard/unused.png']);
});

it('looks at pictures of the two folders alone, once they are old enough', () => {
  expect(findUnused()).toEqual([]);
  addImage('old.JPG', { days: 31 });
  // Exactly 30 days old equals the limit, and the comparison includes it.
  addImage('month.gif', { days: 30 });
  addImage('young.png', { days: 29 });
  for (const name of ['a.heic', 'a.avif', 'a.txt', 'whiteboard-preview/a.png', 'folder.png/a.png'])
    addImage(name);
  expect(findUnused()).toEqual(['images/month.gif', 'images/old.JPG']);
  // With 0 days the limit is infinite, so age spares nothing.
  expect(findUnused(0)).toEqual(['images/month.gif', 'images/old.JPG', 'images/young.png']);
});

it('deletes what a scan found and tells what that freed', () => {
  addImage('a.png', { size: 1_000_000 });
  addImage('b.png', { size: 600_000 });
  addImage('whiteboard/gone.png');
  const { files, ...found } = service.scanUnusedImages();
  // 1,000,000 + 600,000 + 10 bytes, divided by 1,048,576, gives 1.53.
  expect(found).toEqual({ unusedCount: 3, totalSize: 1_600_010, totalSizeMB: 1.53 });

  // A file that has gone is skipped and counts neither as deleted nor as failed.
  unlinkSync(path.join(folder, 'whiteboard', 'gone.png'));
  unlinkSync(path.join(folder, 'b.png'));
  mkdirSync(path.join(folder, 'b.png')); // Something that can't be deleted as a file.
  const report = service.cleanupImages(files);
  expect(report).toEqual({ deletedCount: 1, failedCount: 1, totalSize: 1_000_000, totalSizeMB: 0.95 });
  expect(existsSync(path.join(folder, 'a.png'))).toBe(false);
});
