/*
 * Keeps a store of the modules in step with the core, by polling and by listening to the events of
 * the folder's passes. Events change the folder's modules at once, and the next full read replaces
 * the whole list. Manual passes go through the folder and the calendar in turn. Notes are loaded
 * again only when a pass has, or may have, changed them on this computer.
 */
import { createStore } from 'zustand/vanilla';
import { errorMessage } from '../../../common/errorMessage';
import type { SyncResult } from '../../../common/types/sync/syncService';
import { findBridge, invokeChannel, requireBridge } from '../../api/bridge';
import { pickNextNoteId } from '../../store/main/notes/pickNextNoteId';
import { useStore } from '../../store/useStore';
import { notifyError } from '../../ui/notify/notify';
import { assertSyncSucceeded } from '../../utils/assertSyncSucceeded';
import { joinEndings } from '../../utils/joinEndings';
import type { CalendarProvider, SyncModuleStatus, SyncModules } from './modules';
import { readModules } from './readModules';

/**
 * Calendars send no events here, so polling is what reveals their passes.
 */
const POLL_MS = 10_000;
/**
 * The wait between a manual pass and the reading of its result.
 */
const SETTLE_MS = 500;

/** Follows the state of every synchronisation, and starts them on request. */
export class SyncWatch {
  readonly store = createStore<{ readonly modules: SyncModules }>(() => ({ modules: [] }));
  /** The running pass has come far enough to have changed notes. */
  private mayHaveWritten = false;

  /** Answers how to end it. */
  mount(): () => void {
    const { sync } = findBridge() ?? {};
    // Without the bridge nothing is followed and the list stays empty, which counts as disabled.
    if (!sync) return () => {};
    // The interval first fires after ten seconds, so the first read is started by hand.
    void this.loadSyncStatus();
    const poll = setInterval(this.loadSyncStatus, POLL_MS);
    return joinEndings(
      () => clearInterval(poll),
      sync.onSyncStart(() => this.started()),
      sync.onSyncProgress(({ stage }) => {
        // The scan stage does not count as writing; any other stage, such as "commit", does.
        this.mayHaveWritten = stage !== 'scan';
        this.markFolder({ syncing: true });
      }),
      sync.onSyncComplete((result) => this.completed(result)),
      sync.onSyncError(({ message }) => this.failed(message)),
    );
  }

  /**
   * An arrow field, because it is handed to timers without its object. A failed read keeps the
   * modules that were known before.
   */
  readonly loadSyncStatus = async (): Promise<void> => {
    try {
      this.store.setState({ modules: await readModules() });
    } catch (error) {
      console.error('加载同步状态失败:', error);
    }
  };

  readonly runManualSync = async (): Promise<void> => {
    const { modules } = this.store.getState();
    // Marks everything before the first request goes out, so the button is disabled at once.
    this.store.setState({ modules: modules.map((module) => ({ ...module, syncing: true })) });
    try {
      for (const provider of new Set(modules.map((module) => module.provider))) {
        if (provider === 'nutcloud') assertSyncSucceeded(await requireBridge().sync.manualSync());
        else await syncCalendar(provider);
      }
      setTimeout(this.loadSyncStatus, SETTLE_MS);
    } catch (error) {
      console.error('手动同步失败:', error);
      notifyError(errorMessage(error) || '同步未完成，请重试');
      // Reads the real state again, which replaces the syncing marks set above.
      await this.loadSyncStatus();
    }
  };

  private started(): void {
    this.mayHaveWritten = false;
    // With no folder module in the list, marking would change nothing, so the status is read
    // instead.
    const isKnown = this.store.getState().modules.some(({ provider }) => provider === 'nutcloud');
    // The first pass of a new account comes before the next poll.
    if (isKnown) this.markFolder({ syncing: true });
    else void this.loadSyncStatus();
  }

  private completed({ success, downloaded, deleted }: SyncResult): void {
    // The counts do not say what went wrong, so a pass without success is read from the core with
    // its error text.
    if (success) this.markFolder({ syncing: false, lastSync: new Date(), error: null });
    else void this.loadSyncStatus();
    // Uploads leave the local notes as they are; only downloads and deletions call for a reload,
    // even in a pass that had errors.
    if (downloaded > 0 || deleted > 0) void reloadNotes();
    this.mayHaveWritten = false;
  }

  private failed(error: string): void {
    this.markFolder({ syncing: false, error });
    // An error has no counts, so the stage reached decides: after "commit" the notes are reloaded,
    // after "scan" they are not.
    if (this.mayHaveWritten) void reloadNotes();
    this.mayHaveWritten = false;
  }

  private markFolder(change: Partial<SyncModuleStatus>): void {
    this.store.setState(({ modules }) => ({
      modules: modules.map((module) => (module.provider === 'nutcloud' ? { ...module, ...change } : module)),
    }));
  }
}

async function syncCalendar(provider: CalendarProvider): Promise<void> {
  const { errors } = await invokeChannel(`${provider}:sync`);
  // An empty list means success. Of several errors only the first is told.
  if (errors[0]) throw new Error(errors[0]);
}

/** The open note may have gone to the trash on another computer. What was typed into it could not be saved. */
async function reloadNotes(): Promise<void> {
  // The list has to be kept from before the load, as it shows which notes have vanished and where
  // they stood.
  const { notes: before, selectedNoteId: openId, loadNotes } = useStore.getState();
  await loadNotes();
  const { notes, selectedNoteId, setSelectedNoteId } = useStore.getState();
  // With no note open, or another one chosen during the load, the selection is left alone.
  if (openId === null || openId !== selectedNoteId) return;
  const present = new Set(notes.map(({ id }) => id));
  const gone = before.map(({ id }) => id).filter((id) => !present.has(id));
  // With a, b and c before and a and c after, b is gone; if b was open, the choice is made from
  // the old list, where its place is still known.
  if (gone.includes(openId)) setSelectedNoteId(pickNextNoteId(before, openId, gone));
}
