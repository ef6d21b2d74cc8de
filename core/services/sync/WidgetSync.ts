/*
 * Compares three views of each widget and instance, namely the server's index, the local database
 * and the cache of what both last had in common, and hands every difference to the step for its
 * kind. The steps return the entry on which both sides now agree, and from these grow the index to
 * publish and the cache to save. The order matters: files are handled first, then the index that
 * describes them is published, and only then are the records confirmed and the cache written. A
 * run that breaks off therefore leaves differences for the next one to find.
 */
import { isDeepStrictEqual } from 'node:util';
import { errorMessage } from '../../../common/errorMessage';
import { WidgetDAO } from '../../dao/WidgetDAO';
import { getShell } from '../../shell';
import { type Broadcast, createBroadcast } from '../../utils/windows/broadcast';
import type { AgreedCopy } from './AgreedCopy';
import { RecordMark } from './RecordMark';
import type { RemoteClient } from './RemoteClient';
import type { SentRecord } from './SentRecord';
import type { StrayTexts } from './StrayTexts';
import { calculateHash } from './utils/hash';
import { AgreedRecords } from './widgets/AgreedRecords';
import { instanceEntry, type WidgetIndexEntry, widgetEntry } from './widgets/entries';
import { syncInstance } from './widgets/syncInstance';
import { syncWidget } from './widgets/syncWidget';
import { WidgetFolder } from './widgets/WidgetFolder';
import type { WidgetRun, WidgetSyncStats } from './widgets/WidgetRun';
import {
  emptyIndex,
  KINDS,
  type Kind,
  loadCache,
  rebase,
  saveCache,
  type WidgetIndex,
} from './widgets/widgetIndex';

interface WidgetSyncOptions {
  readonly client: RemoteClient;
  /** Ends with "/". */
  readonly rootPath: string;
  readonly cachePath: string;
  /** Of the records. */
  readonly agreed: AgreedCopy;
  readonly log?: (...parts: unknown[]) => void;
  readonly sent?: SentRecord;
  readonly strays?: StrayTexts;
  readonly widgetDAO?: WidgetDAO;
  readonly now?: () => number;
}

const STEPS = {
  widgets: { label: '组件', sync: syncWidget },
  instances: { label: '实例', sync: syncInstance },
} as const;

/**
 * Without a shell there are no windows to tell, and the message is dropped.
 */
const notifyRenderer: Broadcast = (channel, payload) => {
  if (getShell().isPresent) createBroadcast(getShell())(channel, payload);
};

/** One run that brings widgets, their instances and the instances' records into step with the server. */
export class WidgetSync {
  private readonly shared: WidgetRun;
  private readonly log: (...parts: unknown[]) => void;
  private readonly now: () => number;
  private readonly mark: RecordMark;
  /** What this device and the server last had in common. */
  private cached = emptyIndex();
  /** What the server is to hold. */
  private readonly next = emptyIndex();
  /** The same, but what failed stays as it was last seen. */
  private readonly observed = emptyIndex();

  constructor(private readonly options: WidgetSyncOptions) {
    this.log = options.log ?? (() => {});
    this.now = options.now ?? Date.now;
    const dao = options.widgetDAO ?? new WidgetDAO();
    this.mark = new RecordMark(dao.manager, 'sync_widgets_mark');
    this.shared = {
      dao,
      folder: new WidgetFolder(options.client, options.rootPath, options.sent, options.strays),
      agreed: new AgreedRecords(options.agreed),
      // Saved at once, not at the end of the run. If a later step fails, the next run must still
      // know that this entry came from the server, or it would take it for a local change.
      onTakenIn: (kind, id, entry) => {
        this.cached[kind].set(id, entry);
        this.saveCache(this.cached);
      },
      stats: { uploaded: 0, downloaded: 0, errors: 0, errorDetails: [], changed: false },
      onDataChanged: (instanceId) =>
        notifyRenderer('widget:data-changed', { instanceId, collection: '*', at: this.now() }),
    };
  }

  /** The failure of one widget or instance is counted; one of the index fails the run. */
  async run(): Promise<WidgetSyncStats> {
    const { folder, stats, agreed } = this.shared;
    const remote = await folder.loadRemoteManifest();
    this.cached = loadCache(this.options.cachePath, this.mark, this.log);
    const local = this.readLocalIndex();
    try {
      for (const kind of KINDS) await this.syncAll(kind, remote[kind], local[kind]);
      // Equal indexes mean nothing to publish, so a run at rest writes nothing to the server.
      // Failed entries stand in next as the server has them and do not count as a difference.
      if (!isDeepStrictEqual(this.next, remote)) await this.publish(remote);
      folder.forgetSettled();
      agreed.confirmSent(); // Before the cache, by which the next run sees that it is up to date.
      if (!isDeepStrictEqual(this.observed, this.cached)) this.saveCache(this.observed);
      return stats;
    } finally {
      // Also sent when publishing throws, because the local database has changed by then.
      if (stats.changed) notifyRenderer('widget:list-changed', { at: this.now(), reason: 'sync' });
    }
  }

  /** Whether the server lacks something of this device, as far as the last run has seen. */
  hasUnsent(): boolean {
    const cached = loadCache(this.options.cachePath, this.mark, this.log);
    const local = this.readLocalIndex();
    // A deletion is news only if the cache knows the entry as not deleted; one that was never sent
    // has nothing to withdraw. Otherwise the hashes decide, and an entry unknown to the cache
    // counts as news.
    const isNews = (kind: Kind) =>
      [...local[kind]].some(([id, { h, d }]) => {
        const known = cached[kind].get(id);
        return d ? known?.d === 0 : h !== known?.h;
      });
    return KINDS.some(isNews) || this.hasUnsentRecords(local.instances, cached.instances);
  }

  private hasUnsentRecords(local: Entries, cached: Entries): boolean {
    return [...local].some(([id, { d }]) => {
      // Empty lists are passed over before hashing, since the index may hold null for them, which
      // no hash equals.
      const records = d ? [] : this.shared.dao.exportForSync(id);
      return records.length > 0 && calculateHash(records) !== cached.get(id)?.dh;
    });
  }

  private readLocalIndex(): WidgetIndex {
    const { dao } = this.shared;
    // Deleted entries are needed too. Left out, they would look like entries that exist only on
    // the server.
    const all = { includeDeleted: true };
    return {
      widgets: new Map(dao.listWidgets(all).map((widget) => [widget.id, widgetEntry(widget)])),
      instances: new Map(dao.listAllInstances(all).map((instance) => [instance.id, instanceEntry(instance)])),
    };
  }

  private saveCache(index: WidgetIndex): void {
    saveCache(this.options.cachePath, this.mark, index);
  }

  private async syncAll(kind: Kind, remote: Entries, local: Entries): Promise<void> {
    const { stats } = this.shared;
    for (const id of new Set([...remote.keys(), ...local.keys()])) {
      const sides = { id, remote: remote.get(id), local: local.get(id), cached: this.cached[kind].get(id) };
      // What was deleted before it was ever sent leaves no trace.
      if (!sides.remote && sides.local?.d) continue;
      try {
        const entry = await STEPS[kind].sync(this.shared, sides);
        this.keep(kind, id, entry, entry);
      } catch (error) {
        stats.errors += 1;
        stats.errorDetails.push(`${STEPS[kind].label} ${id}: ${errorMessage(error)}`);
        // The server's entry is passed on unchanged, so that publishing does not drop it, while
        // the cache keeps the older state and the next run tries again. The cache is read anew
        // because the step may have taken something in before it failed, which makes the copy in
        // sides outdated.
        this.keep(kind, id, sides.remote, this.cached[kind].get(id));
      }
    }
  }

  private keep(kind: Kind, id: string, next?: WidgetIndexEntry, observed?: WidgetIndexEntry): void {
    if (next) this.next[kind].set(id, next);
    if (observed) this.observed[kind].set(id, observed);
  }

  private async publish(base: WidgetIndex): Promise<void> {
    const { folder, stats } = this.shared;
    await folder.prepareUpload();
    // The index is read a second time as late as possible, and this run's changes against base are
    // applied to it. Entries that another device has published meanwhile survive; if both changed
    // the same one, rebase throws and nothing is published.
    await folder.publish(rebase(this.next, base, await folder.loadRemoteManifest()), this.now());
    this.log(`[WidgetSync] 完成：上传 ${stats.uploaded}，下载 ${stats.downloaded}，错误 ${stats.errors}`);
  }
}

type Entries = WidgetIndex[Kind];
