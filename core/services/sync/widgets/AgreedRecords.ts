import { fieldsOf } from '../../../../common/isRecord';
import type { AgreedCopy } from '../AgreedCopy';
import type { SharedRecord } from './joinRecords';

type Records = readonly SharedRecord[];

/**
 * The records of each instance as this device and the server last both had them. Only a run that changes some reads or writes
 * the file.
 */
export class AgreedRecords {
  private loaded: Map<string, unknown> | undefined;
  private hasNews = false;
  private readonly sent = new Map<string, Records>();

  constructor(private readonly copy: AgreedCopy) {}

  isThere(): boolean {
    return this.copy.isThere();
  }

  /** By id. Nothing for an instance that was never compared. */
  get(instanceId: string): ReadonlyMap<string, SharedRecord> | undefined {
    const records = this.byInstance.get(instanceId) as Records | undefined;
    return records && new Map(records.map((record) => [record.id, record]));
  }

  set(instanceId: string, records: Records): void {
    this.byInstance.set(instanceId, records);
    this.hasNews = true;
  }

  /** For what this run has sent. It counts once the server's index tells of it. */
  setSent(instanceId: string, records: Records): void {
    this.sent.set(instanceId, records);
  }

  confirmSent(): void {
    for (const [instanceId, records] of this.sent) this.set(instanceId, records);
    this.sent.clear();
    this.save();
  }

  save(): void {
    if (this.hasNews) this.copy.write(Object.fromEntries(this.byInstance));
    this.hasNews = false;
  }

  private get byInstance(): Map<string, unknown> {
    this.loaded ??= new Map(Object.entries(fieldsOf(this.copy.read())));
    return this.loaded;
  }
}
