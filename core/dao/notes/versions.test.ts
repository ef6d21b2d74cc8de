/*
 * Exercises the note history through NoteDAO on a database that these tests set up once at the
 * top: which texts become versions, how they are listed, and when one may be restored. The seeded
 * tests go through seed(), which turns the history on, creates a note with FIRST and overwrites it
 * with SECOND, so FIRST is the version and SECOND the present text. Restoring takes the revision
 * from listVersions, so that call has to come first. Settings are written per test, because the
 * history reads its policy from them.
 */
import { createHash } from 'node:crypto';
import { describe, expect, it } from 'vitest';
import { textDigest } from '../../../common/textDigest';
import { ChangeLogDAO } from '../ChangeLogDAO';
import { NoteDAO } from '../NoteDAO';
import { SettingDAO } from '../SettingDAO';
import { TagDAO } from '../TagDAO';
import { useTestDatabase } from '../testDatabase';

const manager = useTestDatabase();
const changeLog = new ChangeLogDAO(manager, { getDeviceId: () => 'this-device' });
const notes = new NoteDAO(manager, changeLog);
const settings = new SettingDAO(manager);

const FIRST = {
  title: '第一',
  content: '你好',
  tags: 'a',
  category: '工作',
  note_type: 'markdown',
  meta: null,
} as const;
const SECOND = {
  title: 'second',
  content: 'x',
  tags: 'b',
  category: '',
  note_type: 'whiteboard',
  meta: '{"a":1}',
} as const;

/** A note that said something else before. */
function seed(): { id: number; versionId: number } {
  settings.set('noteHistoryEnabled', true, 'boolean');
  const { id } = notes.create(FIRST);
  notes.update(id, SECOND);
  // Fails at once when the update kept nothing, so later assertions don't run with a missing id.
  const versionId = notes.listVersions(id).versions[0]?.id ?? expect.fail('no version');
  return { id, versionId };
}

it('lists versions with the revision and the policy', () => {
  const { id, versionId } = seed();
  const history = notes.listVersions(id);
  // The length counts characters, not bytes: 你好 gives 2.
  expect(history.versions).toEqual([
    { id: versionId, created_at: expect.any(Number), title: '第一', length: 2 },
  ]);
  // Other processes compute it as well: the bytes are fixed.
  const text =
    '{"title":"second","content":"x","tags":"b","category":"","note_type":"whiteboard","meta":"{\\"a\\":1}"}';
  // The revision names the present text, here SECOND, and not one of the versions.
  expect(history.revision).toBe(createHash('sha256').update(text).digest('hex'));
  expect(history.policy).toEqual({ enabled: true, intervalSeconds: 60, limit: 50 });
  // A summary has a length and a full version has none; toEqual treats an undefined property as
  // absent.
  expect(notes.getVersion(id, versionId)).toEqual({ ...history.versions[0], ...FIRST, length: undefined });
});

it('has a policy and no versions before anybody asked for them', () => {
  const { id } = notes.create({});
  expect(notes.listVersions(id)).toMatchObject({
    versions: [],
    policy: { enabled: false, intervalSeconds: 60, limit: 50 },
  });
});

it.each([false, true])('keeps the texts of the user, not those of a program (history %j)', (isOn) => {
  settings.set('noteHistoryEnabled', isOn, 'boolean');
  // No waiting time between versions, so the interval can't be what keeps the 60 quick rewrites
  // out. At the default limit of 50 they would push out 'typed' if they were kept.
  settings.set('noteHistoryIntervalSeconds', 0, 'number');
  const { id } = notes.create({ title: 'Plan', content: 'typed' });
  const rewrite = (program: string) => {
    for (let step = 1; step <= 60; step += 1) notes.updateFor(program, id, { content: `${program} ${step}` });
  };
  rewrite('client');
  notes.updateFrom([textDigest('client 60')], id, { content: 'client 60 and typed' });
  rewrite('client');
  rewrite('widget');
  const kept = notes.listVersions(id).versions.map((version) => notes.getVersion(id, version.id).content);
  // The history also keeps what the user has replaced.
  const replaced = isOn ? ['client 60'] : [];
  // Newest first. From the end: client's first write replaces 'typed', the user's edit replaces
  // 'client 60' (kept only with the history on), client's second run replaces the user's text, and
  // widget replaces a 'client 60' that it did not write.
  expect(kept).toEqual(['client 60', 'client 60 and typed', ...replaced, 'typed']);
});

describe('restoring', () => {
  it('brings all of the old text back and keeps the present one', () => {
    const { id, versionId } = seed();
    // With the history off, the second version found below can come only from the restoring
    // itself.
    settings.set('noteHistoryEnabled', false, 'boolean');
    const restored = notes.restoreVersion(id, versionId, notes.listVersions(id).revision);
    expect(restored).toMatchObject(FIRST);
    expect(notes.findById(id)).toEqual(restored);
    expect(new TagDAO(manager).findAll().map((tag) => tag.name)).toEqual(['a']);
    expect(changeLog.getEntityHistory('note', restored.sync_id, 1)).toMatchObject([{ operation: 'update' }]);

    const { versions } = notes.listVersions(id);
    expect(versions).toHaveLength(2);
    expect(notes.getVersion(id, versions[0]?.id ?? 0)).toMatchObject(SECOND);
  });

  it('works when the history is full', () => {
    const { id, versionId } = seed();
    settings.set('noteHistoryLimit', 1, 'number');
    // Restoring saves the present text as a version, which pushes out the one being restored. Its
    // text must still arrive in the note.
    expect(notes.restoreVersion(id, versionId, notes.listVersions(id).revision)).toMatchObject(FIRST);
    expect(notes.listVersions(id).versions).toMatchObject([{ title: 'second' }]);
  });

  it('changes nothing when it is refused', () => {
    const { id, versionId } = seed();
    // A version of another note. It exists, but getVersion asks for the version id together with
    // the note id and so finds no row.
    const foreign = seed().versionId;
    const { revision } = notes.listVersions(id);
    const readAll = () => [notes.findByIdIncludeDeleted(id), notes.listVersions(id)];
    const before = readAll();
    expect(() => notes.restoreVersion(id, foreign, revision)).toThrow('历史版本不存在');
    // Makes the entry in the change log fail, so that the restoring breaks off midway. Neither the
    // note nor its versions may show a trace of it.
    manager
      .getDatabase()
      .exec("CREATE TRIGGER failure BEFORE INSERT ON changes BEGIN SELECT RAISE(ABORT, 'no'); END");
    expect(() => notes.restoreVersion(id, versionId, revision)).toThrow('no');
    manager.getDatabase().exec('DROP TRIGGER failure');
    expect(readAll()).toEqual(before);

    // The edit changes the revision, so the one read earlier no longer matches and the newer text
    // is not overwritten.
    const edited = notes.update(id, { content: 'typed meanwhile' });
    expect(() => notes.restoreVersion(id, versionId, revision)).toThrow(
      '笔记已更新，请重新打开历史版本后再恢复',
    );
    expect(notes.findById(id)).toEqual(edited);
  });

  it('needs a live note, reading a version does not', () => {
    const { id, versionId } = seed();
    // Read before the deletion, since listVersions throws for a deleted note.
    const { revision } = notes.listVersions(id);
    notes.softDelete(id);
    expect(() => notes.restoreVersion(id, versionId, revision)).toThrow('笔记不存在');
    expect(() => notes.listVersions(id)).toThrow('笔记不存在');
    expect(notes.getVersion(id, versionId)).toMatchObject(FIRST);
  });
});
