import type { DatabaseManager } from '../../dao/DatabaseManager';
import { SettingDAO } from '../../dao/SettingDAO';
import { calculateHash } from './utils/hash';

type RecordMarkKey =
  'sync_manifest_mark' | 'sync_widgets_mark' | 'sync_widget_records_mark' | 'sync_settings_mark';

/**
 * What both sides last agreed on was true of the database at that moment, and is for whatever becomes of it. Beside an older
 * copy, which somebody has put back, each old text would look like the latest change. So the database keeps the fingerprint of
 * the record that belongs to it.
 */
export class RecordMark {
  private readonly settings: SettingDAO;

  constructor(
    manager: DatabaseManager,
    private readonly key: RecordMarkKey,
  ) {
    this.settings = new SettingDAO(manager);
  }

  /** Call it before the record is written. The former one counts as well, in case the new one doesn't get to the disk. */
  renew(record: unknown): void {
    const mark = calculateHash(record);
    const [last = ''] = this.read();
    if (mark !== last) this.settings.set(this.key, `${mark} ${last}`.trim());
  }

  /** Not in a database that no pass of this edition has seen. */
  isThere(): boolean {
    return this.settings.get(this.key) !== null;
  }

  fits(record: unknown): boolean {
    return this.read().includes(calculateHash(record));
  }

  private read(): string[] {
    return String(this.settings.get(this.key)?.value ?? '').split(' ');
  }
}
