import { expect } from 'vitest';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { SyncConnectionInput, SyncResult } from '../../../common/types/sync/syncService';
import { type Program, type ProgramOptions, startProgram } from '../program';

export async function startSyncDevice(options: ProgramOptions = {}): Promise<SyncDevice> {
  const program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' }, ...options });
  await program.page.waitForFunction(() => 'appBridge' in globalThis);
  return new SyncDevice(program);
}

/** One of a person's computers. */
export class SyncDevice {
  constructor(readonly program: Program) {}

  /** Calls a member of the bridge, and answers its `data` where it has some. */
  async ask<Data>(member: string, ...args: readonly unknown[]): Promise<Data> {
    const call = `appBridge.${member}(...${JSON.stringify(args)}).then((answer) => answer.data ?? answer)`;
    return this.program.page.evaluate<Data>(call);
  }

  /** Its first pass comes by itself. */
  async connect(account: SyncConnectionInput): Promise<void> {
    await this.ask('sync.switchService', 'Zezar-v3', account);
    await expect.poll(() => this.ask('sync.getConfig')).toMatchObject({ status: 'success' });
  }

  /** The full pass, since the ordinary one is only queued on a machine without a network. */
  async sync(): Promise<SyncResult> {
    const result = await this.ask<SyncResult>('sync.forceFullSync');
    expect(result.errorDetails).toEqual([]);
    return result;
  }

  async readNotes(): Promise<readonly NoteRecord[]> {
    return (await this.ask<{ readonly notes: readonly NoteRecord[] }>('notes.getAll', { limit: 10_000 }))
      .notes;
  }

  async findNote(title: string): Promise<NoteRecord> {
    const note = (await this.readNotes()).find((candidate) => candidate.title === title);
    if (!note) throw new Error(`No note is called "${title}"`);
    return this.ask('notes.getById', note.id);
  }

  async edit(title: string, changes: object): Promise<void> {
    await this.ask('notes.update', (await this.findNote(title)).id, changes);
  }
}
