/*
 * Checks how BackgroundSaves writes text that an editor left behind, with a real SaveQueue and a
 * TestCore as the source of the notes. Most tests leave a text with a staged draft, let its save
 * succeed or fail, and then retry it, take it back or change the note elsewhere. What counts is
 * the stored note, whether the draft remains, and whether `queue.flush()` still refuses.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { BackgroundSaves } from './BackgroundSaves';
import { SaveQueue } from './SaveQueue';
import { TestCore } from './testCore';
import { UnsavedText } from './UnsavedText';

let core: TestCore;
let queue: SaveQueue;
let saves: BackgroundSaves;

beforeEach(() => {
  core = new TestCore({ 1: 'stored', 2: 'other' });
  queue = new SaveQueue();
  saves = new BackgroundSaves(queue);
});
afterEach(() => vi.unstubAllGlobals());

/** As an editor leaves it. */
async function leaveText(content: string): Promise<UnsavedText> {
  const text = new UnsavedText({ noteId: 1, buildUpdates: () => ({ content }) });
  await text.stage();
  return text;
}

/**
 * The failed save records what the note held at that time, and a later retry compares the note
 * with it. The core works again afterwards, so a retry can only fail for another reason.
 */
async function leaveFailedText(content: string): Promise<UnsavedText> {
  const text = await leaveText(content);
  core.fail = () => '数据库忙';
  await expect(saves.save(text, core)).rejects.toThrow('数据库忙');
  core.fail = () => undefined;
  return text;
}

it('clears the draft that the editor has left', async () => {
  const text = await leaveText('mine');
  expect(core.getCopies(1)).toEqual(['mine']);
  await saves.save(text, core);
  expect(core.stored.get(1)).toBe('mine');
  expect(core.drafts.size).toBe(0);
});

it('writes nothing when the last autosave of the editor was faster', async () => {
  const text = await leaveText('mine');
  const saving = saves.save(text, core);
  // The job asks whether its version is saved only when its turn comes, so a mark set after
  // queueing still counts.
  await text.markSaved();
  await saving;
  expect(core.updateNote).not.toHaveBeenCalled();
});

it('tries again what failed, and then clears the draft', async () => {
  const text = await leaveFailedText('mine');
  // A failure keeps the flush refusing until a save of the same note succeeds.
  await expect(queue.flush()).rejects.toThrow();
  expect(core.getCopies(1)).toEqual(['mine']);
  await saves.retry(text);
  await queue.flush();
  expect(core.stored.get(1)).toBe('mine');
  expect(core.drafts.size).toBe(0);
});

it('never writes a failed text over a newer one, and leaves its draft', async () => {
  const text = await leaveFailedText('mine');
  core.changeElsewhere(1, 'newer');
  await expect(saves.retry(text)).rejects.toThrow('为避免覆盖没有重试');
  // The second try must be refused too. Had the first refusal recorded 'newer' as the state to
  // compare with, this one would overwrite it.
  await expect(saves.retry(text)).rejects.toThrow('为避免覆盖没有重试');
  expect(saves.takeBack(1)).toBeUndefined();
  expect(core.stored.get(1)).toBe('newer');
  expect(core.getCopies(1)).toEqual(['mine']);
  // A refused text doesn't hold up the flush, as its words stand in the draft.
  await queue.flush();
});

it('also refuses when the newer save was still in the queue at the time of the click', async () => {
  const text = await leaveFailedText('mine');
  // Not awaited: at the time of the retry the note still holds 'stored'. The comparison therefore
  // has to happen inside the queued job, after this save.
  const newer = queue.add(1, () => core.updateNote(1, { content: 'newer' }));
  await expect(saves.retry(text)).rejects.toThrow('为避免覆盖没有重试');
  await newer;
  expect(core.stored.get(1)).toBe('newer');
});

it('leaves the draft, but no failure, when the note is gone', async () => {
  const text = await leaveText('mine');
  core.fail = () => '笔记不存在';
  await expect(saves.save(text, core)).rejects.toThrow('笔记不存在');
  expect(core.getCopies(1)).toEqual(['mine']);
  await queue.flush();
});

it('gives the text back to an editor that opens the note before it is saved', async () => {
  const text = await leaveText('mine');
  const saving = saves.save(text, core);
  expect(saves.takeBack(2)).toBeUndefined();
  expect(saves.takeBack(1)).toBe(text);
  // Taking a text back removes it, so two editors cannot both get it.
  expect(saves.takeBack(1)).toBeUndefined();
  // The queued job goes on and writes 'mine' all the same.
  await saving;

  const failed = await leaveFailedText('more');
  expect(saves.takeBack(1)).toBe(failed);
  core.changeElsewhere(1, 'newer');
  // Does nothing, since the editor now owns the text. A late click on retry cannot write 'more'
  // over 'newer'.
  await saves.retry(failed);
  expect(core.stored.get(1)).toBe('newer');
});

it('writes versions in their order, whoever asks for them', async () => {
  const text = await leaveText('a');
  const saving = saves.save(text, core);
  saves.takeBack(1);
  text.replace({ noteId: 1, buildUpdates: () => ({ content: 'ab' }) });
  const autoSaving = queue.add(1, () => core.updateNote(1, { content: 'ab' }));
  text.replace({ noteId: 1, buildUpdates: () => ({ content: 'abc' }) });
  // Each save takes its version when it is queued. Were it read when the job runs, the first job
  // would already write 'abc' and 'ab' would follow it.
  await Promise.all([saving, autoSaving, saves.save(text, core)]);
  expect(core.updateNote.mock.calls.map(([, changes]) => changes.content)).toEqual(['a', 'ab', 'abc']);
});

it('sends the scene of a whiteboard as text, and no content when there is none', async () => {
  const leave = (updates: object) => new UnsavedText({ noteId: 1, buildUpdates: () => updates });
  await saves.save(leave({ content: { elements: [] } }), core);
  // Without content the `base` is left out as well, so a new title alone touches no text.
  await saves.save(leave({ title: 'new' }), core);
  expect(core.updateNote.mock.calls.map(([, changes]) => changes)).toEqual([
    { content: '{"elements":[]}', base: [] },
    { title: 'new' },
  ]);
});
