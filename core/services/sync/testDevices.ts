import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { onTestFinished } from 'vitest';
import type { NoteRecord } from '../../../common/types/notes/note';
import { DatabaseManager } from '../../dao/DatabaseManager';
import { NoteDAO } from '../../dao/NoteDAO';
import type { NewNoteColumns, NoteColumnChanges } from '../../dao/notes/noteColumns';
import { SettingDAO } from '../../dao/SettingDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { formatStoredTime } from '../../utils/time/storedTime';
import type { SyncConfig } from './records';
import { type EngineSurroundings, SyncEngine } from './SyncEngine';

let lastChange = Date.now() - 3_600_000;

/** A change time after all that were given out before. The real clock is too coarse: the tables keep seconds. */
export function later(): string {
  lastChange += 1000;
  return formatStoredTime(new Date(lastChange));
}

/** A computer with a real database and a folder of its own, for the length of one test. */
export async function createDevice(name: string, config: Partial<SyncConfig> = {}): Promise<TestDevice> {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-device-'));
  const manager = new DatabaseManager();
  await manager.initialize(path.join(folder, 'zezar.db'));
  onTestFinished(async () => {
    await new Promise(setImmediate); // The collection of pictures comes after the pass.
    manager.close();
    rmSync(folder, { recursive: true, force: true });
  });
  return new TestDevice(name, folder, manager, config);
}

export class TestDevice {
  readonly notes: NoteDAO;
  readonly todos: TodoDAO;
  readonly settings: SettingDAO;
  engine: SyncEngine;

  constructor(
    readonly name: string,
    readonly folder: string,
    readonly manager: DatabaseManager,
    private readonly config: Partial<SyncConfig>,
  ) {
    this.notes = new NoteDAO(manager);
    this.todos = new TodoDAO(manager);
    this.settings = new SettingDAO(manager);
    this.engine = this.restart();
  }

  /** A new engine, as after a start of the program. It never waits. */
  restart(config: Partial<SyncConfig> = {}, surroundings: EngineSurroundings = {}): SyncEngine {
    const { manager, folder: userDataPath, name: deviceId } = this;
    const own = { manager, userDataPath, deviceId, wait: async () => {} };
    this.engine = new SyncEngine({ ...this.config, ...config }, { ...own, ...surroundings });
    return this.engine;
  }

  /** A pass that is to succeed. */
  async sync() {
    const result = await this.engine.performSync();
    if (!result.success) throw new Error(`${this.name}: ${JSON.stringify(result.errorDetails)}`);
    return result;
  }

  /** Ends a pass as a kill does: the engine gets no further than its first wait for another attempt. */
  async cutOffPass(): Promise<void> {
    await new Promise<unknown>((stopped) => {
      const wait = () => new Promise<void>(() => stopped(null));
      this.restart({}, { wait }).performSync().then(stopped, stopped);
    });
    rmSync(path.join(this.folder, 'sync-manifest.lock'), { force: true });
    this.restart();
  }

  /** Creates the note where there is none. */
  write(syncId: string, columns: NewNoteColumns & NoteColumnChanges): void {
    const note = this.notes.findBySyncIdIncludeDeleted(syncId);
    const updated_at = later();
    if (note) this.notes.update(note.id, { updated_at, ...columns }, { skipChangeLog: true });
    else this.notes.create({ sync_id: syncId, created_at: updated_at, updated_at, ...columns });
  }

  note(syncId: string): NoteRecord {
    const note = this.notes.findBySyncIdIncludeDeleted(syncId);
    if (!note) throw new Error(`${this.name} has no note ${syncId}`);
    return note;
  }

  /** Newest first. */
  versions(syncId: string) {
    const { id } = this.note(syncId);
    return this.notes.listVersions(id).versions.map((version) => this.notes.getVersion(id, version.id));
  }

  todoId(syncId: string): number {
    return this.todos.findBySyncIdIncludeDeleted(syncId)?.id ?? Number.NaN;
  }

  putFile(relativePath: string, content: string): void {
    const file = path.join(this.folder, relativePath);
    mkdirSync(path.dirname(file), { recursive: true });
    writeFileSync(file, content);
  }

  readFile(relativePath: string): string | undefined {
    const file = path.join(this.folder, relativePath);
    return existsSync(file) ? readFileSync(file, 'utf8') : undefined;
  }

  /** All that must be the same on every device. */
  state() {
    const { storage } = this.engine;
    const byId = <Item extends { readonly id: string }>(items: Iterable<Item>, ...without: (keyof Item)[]) =>
      Object.fromEntries(
        [...items].map((item) => [
          item.id,
          { ...item, ...Object.fromEntries(without.map((key) => [key, null])) },
        ]),
      );
    return {
      notes: byId(storage.getAllNotes(false).values(), 'db_id', 'created_at', 'updated_at'),
      todos: byId(storage.getAllTodos(false).values(), 'db_id'),
      settings: storage.getAllSettings(),
    };
  }
}

/** Lets the devices take turns until each has seen what the others did. */
export async function syncInTurn(...devices: readonly TestDevice[]): Promise<void> {
  for (let round = 0; round < 3; round++) for (const device of devices) await device.sync();
}

/** As somebody changes the data folder before the next start. */
export async function whileClosed(device: TestDevice, change: () => void): Promise<void> {
  await new Promise(setImmediate);
  device.manager.close();
  change();
  await device.manager.initialize(path.join(device.folder, 'zezar.db'));
  device.restart();
}

export function scene(...images: readonly string[]): string {
  return JSON.stringify({ elements: [], fileMap: Object.fromEntries(images.map((name) => [name, name])) });
}
