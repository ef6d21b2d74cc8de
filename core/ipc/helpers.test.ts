import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { NewNote, NoteRecord } from '../../common/types/notes/note';
import type { ResultEnvelope } from '../../common/types/result';
import { type DesktopWindow, installShell } from '../shell';
import { createRecordingShell, type RecordingShell } from '../shell/recording/RecordingShell';
import {
  createPassthroughEntries,
  createServicePassthroughHandler,
  createTryCatchHandler,
  type HandlerEntry,
  registerIpcHandlers,
} from './helpers';

class NoteDesk {
  readonly created: NewNote[] = [];

  async createNote(note: NewNote): Promise<ResultEnvelope<NoteRecord>> {
    // Reads "this", so it works only if the handler calls the method on its service and not as a
    // loose function.
    this.created.push(note);
    return { success: false, error: '笔记不存在' };
  }

  /**
   * No test calls it; its bare number serves the misfits below, whose channels cannot take such an
   * answer.
   */
  countNotes(_note: NewNote): number {
    return this.created.length;
  }

  async deleteNote(_id: number): Promise<ResultEnvelope> {
    throw new Error('数据库未初始化');
  }
}

let services: { notes?: NoteDesk };
let recording: RecordingShell;
let window: DesktopWindow;

// The shell has to be installed before a test registers anything, because registering fetches it
// right away. The spy keeps expected errors out of the output and lets a test read what was
// logged.
beforeEach(() => {
  services = {};
  recording = createRecordingShell('/nowhere');
  installShell(recording.shell);
  window = recording.shell.windows.create({ page: 'index', width: 400, height: 300 });
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => {
  installShell();
  vi.restoreAllMocks();
});

it('passes requests on to a service that came after its handlers', async () => {
  registerIpcHandlers(
    createPassthroughEntries(() => services.notes, {
      'note:create': 'createNote',
      'note:delete': 'deleteNote',
    }),
  );
  const create = () => recording.channels.ask(window, 'note:create', { title: '周报' });
  await expect(create()).rejects.toThrow('服务尚未初始化');

  services.notes = new NoteDesk();
  expect(await create()).toEqual({ success: false, error: '笔记不存在' });
  expect(services.notes.created).toEqual([{ title: '周报' }]);
  await expect(recording.channels.ask(window, 'note:delete', 1)).rejects.toThrow('数据库未初始化');
});

it('turns what a service throws, and its absence, into a logged failure', async () => {
  registerIpcHandlers([
    { channel: 'note:delete', handler: createTryCatchHandler(services, 'notes', 'deleteNote', '删除失败') },
  ]);
  const remove = () => recording.channels.ask(window, 'note:delete', 1);
  expect(await remove()).toEqual({ success: false, error: '服务尚未初始化，请稍后重试' });

  // Sets a property on the same object: the try-catch handler holds on to that object, so
  // assigning a new one to the variable would go unnoticed.
  services.notes = new NoteDesk();
  expect(await remove()).toEqual({ success: false, error: '数据库未初始化' });
  // The colon is added by createTryCatchHandler, and the error itself is logged, not just its
  // message.
  expect(console.error).toHaveBeenLastCalledWith('删除失败:', new Error('数据库未初始化'));
});

/** The compiler checks these: each must be refused. */
export const misfits: readonly HandlerEntry[] = [
  // @ts-expect-error The channel promises an envelope.
  { channel: 'note:create', handler: createServicePassthroughHandler(() => services.notes, 'countNotes') },
  // @ts-expect-error The page sends a note, not an id.
  { channel: 'note:create', handler: createServicePassthroughHandler(() => services.notes, 'deleteNote') },
  // @ts-expect-error The channel has no way to answer a failure.
  { channel: 'log:open-dir', handler: createTryCatchHandler(services, 'notes', 'countNotes', '') },
];
