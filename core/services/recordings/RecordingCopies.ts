import { existsSync, mkdirSync, readdirSync, renameSync, rmSync } from 'node:fs';
import { constants, mkdir, open, rm } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import { NoteDAO } from '../../dao/NoteDAO';
import { getUserDataPath } from '../../utils/files/userDataPath';

/**
 * Keeps on the disk what a microphone has recorded so far. What a crash leaves behind becomes a note of its own at the next
 * start.
 */
export class RecordingCopies {
  private readonly folder: string;

  constructor(
    private readonly userData = getUserDataPath(),
    private readonly notes = new NoteDAO(),
  ) {
    this.folder = path.join(userData, 'unfinished-recordings');
  }

  /** Whoever doubts that a piece has arrived writes it again, at the same place. */
  async write(name: string, position: number, piece: Uint8Array): Promise<void> {
    await mkdir(this.folder, { recursive: true });
    const file = await open(path.join(this.folder, name), constants.O_WRONLY | constants.O_CREAT);
    try {
      const { bytesWritten } = await file.write(piece, 0, piece.length, position);
      if (bytesWritten < piece.length) throw new Error('磁盘已满');
    } finally {
      await file.close();
    }
  }

  async remove(name: string): Promise<void> {
    await rm(path.join(this.folder, name), { force: true });
  }

  /** For a moment at which nothing records. One that can't be recovered waits for a later start, and never stops this one. */
  recover(): void {
    for (const name of existsSync(this.folder) ? readdirSync(this.folder) : []) {
      try {
        this.recoverOne(name);
      } catch (error) {
        console.error('录音恢复失败，保留到下次启动:', name, errorMessage(error));
      }
    }
  }

  private recoverOne(name: string): void {
    const copy = path.join(this.folder, name);
    const recording = path.join(this.userData, 'audio', name);
    const content = `![录音](audio/${name})\n`;
    // It was finished, and the crash came before its text was stored, or just after.
    if (existsSync(recording)) {
      if (!this.notes.isInAnyText(`audio/${name}`)) this.createNote(content);
      rmSync(copy);
      return;
    }
    mkdirSync(path.dirname(recording), { recursive: true });
    renameSync(copy, recording);
    try {
      this.createNote(content);
    } catch (error) {
      renameSync(recording, copy);
      throw error;
    }
  }

  private createNote(content: string): void {
    this.notes.create({ title: '录音（恢复草稿）', content });
  }
}
