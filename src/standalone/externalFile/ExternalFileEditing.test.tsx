/*
 * Runs the editing of an external file against a fake core that keeps one file and one draft in
 * variables. Tests change `disk` to play another program, and use `duringWrite` to act in the
 * middle of a save. Timers are fake, so delayed work such as staging a draft runs only when a test
 * moves the clock. The last two tests check the file's description and the whiteboard snapshot by
 * themselves.
 */
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import type {
  ExternalFile,
  ExternalScene,
  StoredExternalDraft,
} from '../../../common/types/files/externalFile';
import { startFakeCore } from '../../api/fakeCore';
import { subscribeNotify } from '../../ui/notify/notify';
import { ExternalFileEditing } from './ExternalFileEditing';
import { isDirty } from './fileState';
import { describeFile } from './labels';
import { snapshotWhiteboardScene } from './whiteboardScene';

/**
 * These are the fake core's whole memory. They outlive an `ExternalFileEditing`, so opening a
 * second one within a test plays a restart.
 */
let disk: string;
let draft: StoredExternalDraft | null;
let duringWrite: () => void;
let toasts: string[];
let core: ReturnType<typeof startFakeCore>;

/** Its text is its revision. */
const fileOnDisk = (): ExternalFile => ({
  ...{ path: '/a.md', name: 'a.md', title: 'a', ext: '.md', fileUrl: 'file:///a.md', size: 1536 },
  ...{ modifiedAt: 2000, createdAt: 1000, encoding: 'UTF-8 (BOM)', eol: '\n', writable: true },
  ...{ format: 'markdown', missingImages: 2, tags: ['t'], frontMatterCreated: null },
  ...{ raw: disk, content: disk, revision: disk, draft },
});

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Reset before each test, since the handlers below read the variables at the time of the call.
  [disk, draft, duringWrite, toasts] = ['old', null, () => {}, []];
  onTestFinished(subscribeNotify(({ message }) => toasts.push(message)));
  // The modification time is random, so practically every check sees a changed file and has to
  // compare further.
  core = startFakeCore({
    'external-file:read': () => ({ success: true, data: fileOnDisk() }),
    'external-file:get-modified-at': () => ({ success: true, data: Math.random() }),
    'external-file:import-markdown': (content) => ({
      success: true,
      data: { title: null, tags: null, created: null, content, missingImages: [], otherFiles: [] },
    }),
    'external-file:render': (_path, content) => ({ success: true, data: { content, missingImages: 0 } }),
    'external-file:write': async (_path, text, options) => {
      // Gives up the turn once, so `duringWrite` runs after the save has begun and not within the
      // call that started it.
      await Promise.resolve();
      duringWrite();
      // The file's text serves as its revision: a write that expects `old` while the disk holds
      // `foreign` is reported as a conflict and changes nothing, unless it is forced.
      if (!options?.force && options?.expectedRevision !== disk) {
        return { success: true, data: { conflict: true, modifiedAt: 3000 } };
      }
      disk = text;
      return {
        success: true,
        data: { modifiedAt: 3000, size: 1, revision: text, encoding: 'UTF-8', convertedFrom: null },
      };
    },
    'external-file:stage-draft': (path, staged) => {
      draft = { ...staged, path, savedAt: 0 };
      return { success: true, data: staged };
    },
    'external-file:clear-draft': (_path, token) => {
      // Only the draft with the same token is removed, so a late request can't delete a newer
      // draft.
      if (draft?.token === token) draft = null;
      return { success: true };
    },
    'external-file:show-note': () => ({ success: true }),
    'note:create': () => ({ success: true, data: noteRecord({ id: 7 }) }),
    'window:show': () => true,
  });
});
afterEach(() => vi.useRealTimers());

/**
 * Opens the file, types if asked to, and moves the clock on far enough for the typed text to be
 * staged as a draft.
 */
async function open(typed?: string): Promise<ExternalFileEditing> {
  const editing = new ExternalFileEditing('/a.md', 'preview');
  await editing.load();
  if (typed) editing.changeText(typed);
  await vi.advanceTimersByTimeAsync(750);
  return editing;
}

it('writes what is typed during a save in a next pass, which overwrites nothing', async () => {
  const editing = await open('one');
  disk = 'foreign';
  duringWrite = () => editing.changeText('two');
  // Both calls start together, and the save joins the work under way. The first pass writes `one`
  // by force; the second writes what was typed meanwhile.
  expect(await Promise.all([editing.overwrite(), editing.saveExternalFile()])).toEqual([true, true]);
  const passes = core.requests.filter(({ channel }) => channel === 'external-file:write');
  // Force must not carry over to the second pass. It expects the revision `one` that the first
  // pass left, so a foreign change in between would be noticed.
  expect(passes.map(({ args }) => args.slice(1))).toMatchObject([
    ['one', { force: true }],
    ['two', { force: false, expectedRevision: 'one' }],
  ]);
  await vi.advanceTimersByTimeAsync(750);
  expect([disk, draft]).toEqual(['two', null]);
});

it('brings a draft back with the revision that it began with, and can give it up', async () => {
  // Leaves a draft behind that is based on the revision `old`, then the file changes before the
  // next opening.
  await open('typed');
  disk = 'foreign';
  const editing = await open();
  expect(editing.state).toMatchObject({ editorText: 'typed', mode: 'edit' });
  // The restored draft still expects `old` while the disk holds `foreign`. Had it taken over the
  // new revision, this save would silently overwrite the foreign text.
  expect(await editing.saveExternalFile()).toBe(false);
  expect(editing.state.hasConflict).toBe(true);

  await editing.revert();
  expect([editing.state.editorText, disk, draft]).toEqual(['foreign', 'foreign', null]);
});

it('follows another program until something is typed', async () => {
  const editing = await open();
  disk = 'foreign';
  // Nothing has been typed yet, so the foreign text may replace both the editor's text and the
  // preview.
  await editing.catchUp();
  expect(editing.state).toMatchObject({ editorText: 'foreign', previewText: 'foreign' });

  editing.changeText('typed');
  disk = 'foreign again';
  await editing.catchUp();
  expect(editing.state.editorText).toBe('typed');
  // `catchUp` has kept the typed text, and the revision from before the last foreign change, so
  // the save is refused.
  expect(await editing.saveExternalFile()).toBe(false);
  expect(disk).toBe('foreign again');
});

it('drops the draft of edits that were taken back', async () => {
  const editing = await open('typed');
  // `old` is what the disk holds, so nothing is left to save and closing passes without a prompt.
  editing.changeText('old');
  await editing.flush({ reason: 'close' });
  expect(draft).toBeNull();
});

it('makes nothing of a draft that had reached the file', async () => {
  await open('typed');
  // Plays a save that reached the file while its draft stayed behind.
  disk = 'typed';
  const editing = await open();
  expect([draft, toasts]).toEqual([null, []]);
  editing.changeText('more');
  // Succeeds only if the revision now in use is that of the file, `typed`, and not the `old` with
  // which the draft began.
  expect(await editing.saveExternalFile()).toBe(true);
});

it('keeps the last keys through a reload', async () => {
  const editing = await open();
  editing.changeText('just typed');
  // The clock hasn't moved since the typing, so the text can't have been staged by a timer yet.
  await editing.load();
  expect(editing.state.editorText).toBe('just typed');
});

it('lets a sync pass, and asks in front of other windows before it closes', async () => {
  const editing = await open('typed');
  // A sync goes through with unsaved edits, but a close is rejected and opens the prompt. Neither
  // of them writes to the file.
  await editing.flush({ reason: 'sync' });
  expect(editing.state.isClosePromptOpen).toBe(false);
  await expect(editing.flush({ reason: 'close' })).rejects.toThrow('外部文件有未保存修改');
  expect([editing.state.isClosePromptOpen, disk]).toEqual([true, 'old']);
  expect(core.asked('window:show')).toHaveLength(1);
});

it('keeps the edits, the draft and the window when a save fails', async () => {
  const editing = await open('typed');
  duringWrite = () => {
    throw new Error('disk full');
  };
  // Deliberately not awaited: the close request arrives while the save is still running and has to
  // fail with it. The list of toasts also shows that the failure is reported once and not twice.
  void editing.saveExternalFile();
  await expect(editing.flush({ reason: 'close' })).rejects.toThrow('外部文件保存失败');
  expect([isDirty(editing.state), draft, toasts]).toMatchObject([
    true,
    { text: 'typed' },
    ['保存失败：disk full'],
  ]);
});

it('imports the text that was saved last', async () => {
  const editing = await open('new');
  await editing.saveExternalFile();
  // The document is made to count as focused, so the import doesn't depend on the test
  // environment's focus.
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  await editing.importAsNote();
  // `createdAt` is 1000 ms after the epoch, hence one second past midnight. The tags come from the
  // file as well.
  expect(core.asked('note:create')).toMatchObject([
    [{ content: 'new', tags: ['t'], created_at: '1970-01-01T00:00:01.000Z' }],
  ]);
  expect(core.asked('external-file:show-note')).toEqual([[7]]);
});

it('counts neither blanks nor pictures', () => {
  // The size and the missing pictures come from the file's record, not from the text: 1536 / 1024
  // gives 1.5 KB.
  expect(describeFile(fileOnDisk(), '你 好\n![](data:image/png;base64,AAAA)', 'preview')).toBe(
    'Markdown · 5 字 · 1.5 KB · 2 张图片未找到',
  );
});

it('saves a whiteboard with the pictures in use, and waits only for one that can still come', () => {
  const image = { id: 'a', mimeType: 'image/png', dataURL: 'data:,', created: 1 };
  // The canvas has data for `a` but none for `lost`.
  const elements = ['a', 'lost'].map((fileId) => ({ id: fileId, type: 'image', fileId }));
  const canvas = {
    getSceneElements: () => elements,
    getAppState: () => ({ viewBackgroundColor: '#fff' }),
    getFiles: () => ({ a: image, unused: image }),
  };
  const empty: ExternalScene = { elements: [], files: {} };
  // The loaded scene already held `lost` without a file, so its picture can't come any more and
  // isn't waited for. `unused` belongs to no element and is left out.
  expect(snapshotWhiteboardScene(canvas, { elements, files: {} }).files).toEqual({ a: image });
  // Measured against an empty scene, `lost` is a new element whose picture may still be loading.
  // Saving now would lose it, so the snapshot throws.
  expect(() => snapshotWhiteboardScene(canvas, empty)).toThrow('白板图片尚未加载完成');
  expect(() => snapshotWhiteboardScene(null, empty)).toThrow('白板尚未加载完成');
});
