import path from 'node:path';
import { isSupportedFile } from './fileTypes';

/** Opens a window for a file; false when it can't do so yet. */
export type DeliverFile = (file: string) => boolean;

/** The files that the system or the user gave to the program. Pages may touch these and no others. */
export class HandedOverFiles {
  private readonly allowed = new Set<string>();
  /** Those that came before there could be windows, in their order. */
  private readonly waiting = new Set<string>();
  private deliver: DeliverFile = () => false;
  private isReady = false;

  attach(deliver: DeliverFile): void {
    this.deliver = deliver;
  }

  allow(filePath: string): string | null {
    const file = path.resolve(filePath);
    if (!isSupportedFile(file)) return null;
    this.allowed.add(file);
    return file;
  }

  open(filePath: string): boolean {
    const file = this.allow(filePath);
    if (file === null) return false;
    if (!this.isReady || !this.deliver(file)) this.waiting.add(file);
    return true;
  }

  setReady(): void {
    this.isReady = true;
    const files = [...this.waiting];
    this.waiting.clear();
    for (const file of files) this.deliver(file);
  }

  isAllowed(filePath: string): boolean {
    return this.allowed.has(path.resolve(filePath));
  }

  /** The absolute path. Fails for a file that nobody handed over. */
  resolve(filePath: string): string {
    if (!this.isAllowed(filePath)) throw new Error('无权访问该文件');
    return path.resolve(filePath);
  }
}
