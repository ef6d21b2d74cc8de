import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import type { EditorDraft, EditorDraftUpdates, NoteRecord } from '../../../common/types/notes/note';
import { NoteDAO } from '../../dao/NoteDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { UnsentWordsFile } from '../unsentWords/UnsentWordsFile';
import { EditorDraftService } from './EditorDraftService';

const manager = useTestDatabase();

let service: EditorDraftService;
let notes: NoteDAO;
let note: NoteRecord;

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  service = new EditorDraftService(manager);
  notes = new NoteDAO(manager);
  note = notes.create({ title: 'Plan', content: 'saved', tags: 'a,b' });
});

afterEach(() => {
  vi.restoreAllMocks();
});

function stage(updates: EditorDraftUpdates, draft: Partial<EditorDraft> = {}) {
  return service.stage({ key: `editor:${note.id}`, noteId: note.id, revision: 1, updates, ...draft });
}

function staged(): unknown[] {
  return manager.getDatabase().prepare('SELECT revision, payload FROM editor_drafts ORDER BY saved_at').all();
}

/** The notes that recovery made, in that order. */
function recovered(): unknown[] {
  return manager
    .getDatabase()
    .prepare('SELECT title, content, tags, note_type FROM notes WHERE id > ? ORDER BY id')
    .all(note.id);
}

describe('staging', () => {
  it('lets late requests lose against newer ones', () => {
    stage({ content: 'five' }, { revision: 5 });
    expect(stage({ content: 'three' }, { revision: 3 })).toEqual({ success: true });
    expect(service.clear({ key: `editor:${note.id}`, revision: 4 })).toEqual({ success: true });
    expect(staged()).toEqual([{ revision: 5, payload: '{"content":"five"}' }]);

    stage({ content: 'six' }, { revision: 6 });
    expect(staged()).toEqual([{ revision: 6, payload: '{"content":"six"}' }]);
    service.clear({ key: `editor:${note.id}`, revision: 6 });
    expect(staged()).toEqual([]);
  });

  it.each<Record<string, unknown>>([
    { key: '' },
    { key: 5 },
    { noteId: '' },
    { revision: 1.5 },
    { revision: 2 ** 53 },
    { updates: undefined },
    { updates: 'text' },
  ])('refuses a draft with %j', (fault) => {
    expect(() => stage({ title: 'x' }, fault)).toThrow('草稿数据无效');
    expect(staged()).toEqual([]);
  });
});

describe('recovery', () => {
  it('makes a note of its own and leaves the edited one as it is', () => {
    stage({ title: 'Plan B', content: '- [ ] [unsaved](app://todo/a)', tags: 'a', note_type: 'markdown' });
    stage({ content: { elements: [] }, note_type: 'whiteboard' }, { key: 'other window' });
    stage({ title: '', content: '- [ ] [b](app://todo/b)' }, { key: 'gone', noteId: 999 });

    expect(service.recover()).toBe(3);
    expect(recovered()).toEqual([
      { title: 'Plan B（恢复草稿）', content: '- [ ] unsaved', tags: 'a', note_type: 'markdown' },
      { title: 'Plan（恢复草稿）', content: '{"elements":[]}', tags: 'a,b', note_type: 'whiteboard' },
      {
        title: '未命名笔记（恢复草稿）',
        content: '- [ ] [b](app://todo/b)',
        tags: '',
        note_type: 'markdown',
      },
    ]);
    expect(notes.findById(note.id)).toEqual(note);
    expect(service.recover()).toBe(0);
  });

  it('drops a draft that was saved after all, in the trash too', () => {
    stage({ title: 'Plan', content: 'saved', tags: 'a,b' });
    notes.softDelete(note.id);
    expect(service.recover()).toBe(0);
    expect(staged()).toEqual([]);
  });

  it('has what was typed while another program held the database', async () => {
    const folder = mkdtempSync(path.join(tmpdir(), 'drafts-'));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    const openFile = () => new UnsentWordsFile(path.join(folder, 'drafts.json'));
    service = new EditorDraftService(manager, openFile());
    const other = new Sqlite(manager.getDatabase().name);
    other.exec('BEGIN IMMEDIATE');
    await stage({ content: 'saved, and then' });
    await stage({ content: 'saved, and then some' }, { revision: 2 });
    await stage({ content: 'stored later' }, { key: 'other' });
    other.exec('ROLLBACK');
    other.close();
    service.clear({ key: 'other', revision: 1 });
    const countAside = () =>
      openFile()
        .getFormer()
        .filter(({ text }) => text !== '').length;
    await expect.poll(countAside).toBe(1);

    expect(new EditorDraftService(manager, openFile()).recover()).toBe(1);
    expect(recovered()).toMatchObject([{ content: 'saved, and then some' }]);
    await expect.poll(countAside).toBe(0);
  });

  it('keeps what it cannot recover, recovers the rest and lets the program start', () => {
    manager.getDatabase().exec(`
      INSERT INTO editor_drafts VALUES
        ('broken', '1', 1, '{"title":', 1), ('list', '1', 1, '[1]', 2), ('null', '1', 1, 'null', 3);
      CREATE TRIGGER refuse BEFORE INSERT ON notes WHEN new.content = 'poison'
      BEGIN SELECT raise(ABORT, 'refused'); END;
    `);
    stage({ content: 'poison' }, { key: 'poison' });
    stage({ content: 'good' });

    expect(service.recover()).toBe(1);
    expect(recovered()).toMatchObject([{ content: 'good' }]);
    expect(staged()).toHaveLength(4);
    expect(vi.mocked(console.error).mock.calls.map(([text, key]) => [text, key])).toEqual([
      ['保留无法解析的草稿供恢复，不阻止应用启动:', 'broken'],
      ['保留无法解析的草稿供恢复，不阻止应用启动:', 'list'],
      ['保留无法解析的草稿供恢复，不阻止应用启动:', 'null'],
      ['草稿恢复失败，保留到下次启动:', 'poison'],
    ]);
  });
});
