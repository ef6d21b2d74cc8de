import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { DatabaseManager } from '../../dao/DatabaseManager';
import { writeFileAtomicSync } from '../../utils/files/atomicFile';
import { RecordMark } from './RecordMark';
import { STATE_FILES } from './stateFiles';

const KINDS = {
  settings: { file: STATE_FILES.agreedSettings, mark: 'sync_settings_mark' },
  widgets: { file: STATE_FILES.agreedWidgets, mark: 'sync_widget_records_mark' },
} as const;

/**
 * What this device and the server last had in common. Beside it shows which field each side has changed since, where both
 * have changed the same record.
 */
export class AgreedCopy {
  private readonly file: string;
  private readonly mark: RecordMark;

  constructor(manager: DatabaseManager, userDataPath: string, kind: keyof typeof KINDS) {
    this.file = path.join(userDataPath, KINDS[kind].file);
    this.mark = new RecordMark(manager, KINDS[kind].mark);
  }

  /** Without reading it, as it can be large. */
  isThere(): boolean {
    return existsSync(this.file);
  }

  /** Nothing where it is missing, damaged or of another database. */
  read(): unknown {
    try {
      const text = readFileSync(this.file, 'utf8');
      return this.mark.fits(text) ? JSON.parse(text) : undefined;
    } catch {
      return undefined;
    }
  }

  write(copy: unknown): void {
    const text = JSON.stringify(copy);
    this.mark.renew(text);
    writeFileAtomicSync(this.file, text);
  }
}
