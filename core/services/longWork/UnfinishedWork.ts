import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { errorMessage } from '../../../common/errorMessage';
import { LONG_WORK, type LongWorkKind } from '../../../common/types/system/longWork';

/** Remembers what runs in a file, so that the next start can name what the end of the session or a crash has cut off. */
export class UnfinishedWork {
  private readonly running = new Map<string, LongWorkKind>();
  private former?: readonly LongWorkKind[];

  constructor(private readonly file: string) {}

  add(id: string, kind: LongWorkKind): void {
    this.former ??= this.read();
    this.running.set(id, kind);
    this.write();
  }

  delete(id: string): void {
    if (this.running.delete(id)) this.write();
  }

  /** The user knows of it. */
  clear(): void {
    this.running.clear();
    this.write();
  }

  /** Of the last run, told once. */
  takeFormer(): readonly LongWorkKind[] {
    const former = this.former ?? this.read();
    this.former = [];
    if (this.running.size === 0 && former.length > 0) this.write();
    return former;
  }

  private read(): readonly LongWorkKind[] {
    try {
      const noted = readFileSync(this.file, 'utf8').split('\n');
      return LONG_WORK.filter((kind) => noted.includes(kind));
    } catch {
      return [];
    }
  }

  private write(): void {
    try {
      if (this.running.size > 0) writeFileSync(this.file, [...this.running.values()].join('\n'));
      else rmSync(this.file, { force: true });
    } catch (error) {
      console.warn('记录进行中的工作失败:', errorMessage(error));
    }
  }
}
