/*
 * Sets up a complete plugin manager for tests and takes it down again. `usePlugins` registers
 * hooks that build a fresh manager over a temporary folder before each test, and hands out one
 * `world` object whose members those hooks replace. Shell, shortcuts, broadcast and waiting are
 * recording or empty versions; messages, store events and delays collect in `sent`, `events` and
 * `waits`. Tests write plugins with `add`, start the manager themselves and then wait with `hear`.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, vi } from 'vitest';
import { fieldsOf } from '../../../common/isRecord';
import type { StoreEvent } from '../../../common/types/plugins/pluginStore';
import { useBuiltWorker } from '../../../tests/support/buildWorker';
import { writePlugin } from '../../../tests/support/pluginFolder';
import { NoteDAO } from '../../dao/NoteDAO';
import { PluginStorageDAO } from '../../dao/PluginStorageDAO';
import { TagDAO } from '../../dao/TagDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { createRecordingShell } from '../../shell/recording/RecordingShell';
import { NoteService } from '../notes/NoteService';
import { TagService } from '../tags/TagService';
import { PluginManager } from './PluginManager';

export const PATIENCE = { timeout: 30_000 };

/** A plugin manager over real folders, a real database and the real worker, new for each test. */
export function usePlugins() {
  const database = useTestDatabase();
  const workerScript = useBuiltWorker('core/services/plugins/worker/index.ts');
  const build = (root: string) => {
    const { shell, program, dialogs } = createRecordingShell(path.join(root, 'user'));
    const resources = path.join(root, 'resources');
    vi.spyOn(program, 'resourcesFolder', 'get').mockReturnValue(resources);
    const shortcuts = {
      loadPluginShortcutSettings: async () => ({}),
      registerPluginCommand: async () => null,
      unregisterPluginCommand: async () => {},
      disablePluginCommands: vi.fn(async () => {}),
      removePluginCommands: vi.fn(async () => {}),
    };
    const sent: [channel: string, payload: unknown][] = [];
    const events: StoreEvent[] = [];
    const waits: number[] = [];
    const noteService = new NoteService(database);
    const manager = new PluginManager({
      shell,
      shortcuts,
      workerScript,
      services: {
        noteDAO: new NoteDAO(database),
        noteService,
        todoDAO: new TodoDAO(database),
        tagService: new TagService(new TagDAO(database)),
      },
      storageDAO: new PluginStorageDAO(database),
      broadcast: (channel, payload) => sent.push([channel, payload]),
      // Resolves at once and only notes the length, so a test can check delays without sitting
      // through them.
      wait: async (ms) => void waits.push(ms),
    });
    manager.on('store-event', (event) => events.push(event));
    const folder = path.join(root, 'user', 'plugins');
    return {
      root,
      folder,
      shipped: path.join(resources, 'plugins'),
      manager,
      noteService,
      shortcuts,
      dialogs,
      sent,
      events,
      waits,
    };
  };
  // `build('')` gives the object its members and their types before a test runs; `beforeEach`
  // overwrites them. Read them through `world` inside a test, since a value taken out earlier
  // belongs to a previous build.
  const world = {
    database,
    ...build(''),
    add: (id: string, script = '', manifest: object = {}) =>
      writePlugin(path.join(world.folder, id), script, manifest),
    /** Waits for the first event of a type. */
    hear: (pluginId: string, type: StoreEvent['type']) =>
      vi.waitFor(() => {
        // Searches from the start of `events`, so an event that was already heard ends the wait at
        // once.
        const event = world.events.find((heard) => heard.pluginId === pluginId && heard.type === type);
        if (!event)
          throw new Error(
            `No "${type}" among ${JSON.stringify(world.events.map((heard) => [heard.type, fieldsOf(heard).error]))}`,
          );
        return event;
      }, PATIENCE),
    /** As after a new start of the program. */
    async reopen() {
      await world.manager.cleanup();
      // The same root keeps the plugin files, while `sent`, `events` and `waits` start empty
      // again.
      Object.assign(world, build(world.root));
    },
  };
  beforeEach(() => {
    for (const level of ['log', 'info', 'warn', 'error'] as const)
      vi.spyOn(console, level).mockImplementation(() => {});
    Object.assign(world, build(mkdtempSync(path.join(tmpdir(), 'zezar-plugins-'))));
  });
  afterEach(async () => {
    // Cleanup comes before the folder is deleted, since the manager works on files in it.
    await world.manager.cleanup();
    vi.restoreAllMocks();
    rmSync(world.root, { recursive: true, force: true });
  });
  return world;
}
