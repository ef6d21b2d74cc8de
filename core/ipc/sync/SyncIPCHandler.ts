/*
 * Registers the sync channels, passes the service's events on to the pages and lets a pass wait
 * for the user's choice. The service calls requestConflictResolution, which shows the question and
 * waits until the page's answer arrives over sync:resolve-conflict. The same questions object
 * hears of arriving notes and ended passes, and that decides when the reply to an answer goes out.
 * initialize connects all this before it starts the service, and destroy takes it down.
 */
import type { RequestChannel } from '../../../common/bridge';
import { errorMessage } from '../../../common/errorMessage';
import type { ConflictPrompter, ConflictQuestion } from '../../services/sync/records';
import { getInstance as getSyncService, saveTyped } from '../../services/sync/V3SyncService';
import { getShell } from '../../shell';
import { createBroadcast } from '../../utils/windows/broadcast';
import { type HandlerEntry, registerIpcHandlers } from '../helpers';
import { ConflictQuestions } from './ConflictQuestions';
import { imageEntries } from './imageEntries';
import { serviceEntries } from './serviceEntries';

/** Between the sync service and the pages: their requests, its events, and its questions about conflicts. */
export class SyncIPCHandler implements ConflictPrompter {
  /**
   * Taken at construction, so the shell must be installed before the handler is made.
   */
  private readonly broadcast = createBroadcast(getShell());
  private readonly questions = new ConflictQuestions((conflict) => this.broadcast('sync:conflict', conflict));
  private registeredHandlers: RequestChannel[] = [];

  constructor(private readonly v3SyncService = getSyncService()) {}

  /** The channels stand when this returns. It settles once the server has been asked, which can take minutes. */
  async initialize(): Promise<void> {
    console.log('[SyncIPCHandler] 初始化...');
    // This and the next two steps come before the service starts, so that no event or question of
    // the start is missed.
    this.v3SyncService.setSyncIPCHandler(this);
    this.registerHandlers();
    this.setupEventForwarding();
    await this.v3SyncService.initialize();
    console.log('[SyncIPCHandler] 初始化完成');
  }

  /** Fails when the user cancels or doesn't answer. */
  async requestConflictResolution(conflict: ConflictQuestion): Promise<'local' | 'remote'> {
    const side = await this.questions.ask(conflict);
    // What was typed while the question stood gives way to the server's text, and must be there to become a version.
    if (side === 'remote') await this.saveWindows();
    return side;
  }

  destroy(): void {
    for (const channel of this.registeredHandlers) getShell().channels.removeHandler(channel);
    this.registeredHandlers = [];
    this.v3SyncService.stopAutoSync();
    // Removes every listener on the service, including those that others have added.
    this.v3SyncService.removeAllListeners();
  }

  private registerHandlers(): void {
    const entries: readonly HandlerEntry[] = [
      ...serviceEntries(this.v3SyncService),
      {
        channel: 'sync:resolve-conflict',
        handler: async (_, id, answer) => {
          const result = this.questions.answer(id, answer);
          // Only a running pass brings the chosen text. Without one, no arrival and no end of a
          // pass would ever release this reply.
          if (this.v3SyncService.isSyncing) await this.questions.settleChosen();
          return result;
        },
      },
      ...imageEntries(this.v3SyncService),
    ];
    for (const entry of entries) this.safeHandle(entry);
    console.log('[SyncIPCHandler] IPC 处理器注册完成');
  }

  private async saveWindows(): Promise<void> {
    try {
      await saveTyped();
    } catch (error) {
      // Only logged: the user has already chosen, and a window that can't save must not turn that
      // choice into a failure.
      console.error('[SyncIPCHandler] 应用远程版本前保存窗口失败:', error);
    }
  }

  private safeHandle(entry: HandlerEntry): void {
    // Removing first lets a channel be registered again without a clash.
    getShell().channels.removeHandler(entry.channel);
    registerIpcHandlers([entry]);
    this.registeredHandlers.push(entry.channel);
  }

  private setupEventForwarding(): void {
    const { v3SyncService: service, broadcast, questions } = this;
    service.on('localDataChanged', (change) => {
      if (change.kind === 'note') questions.noteArrival(change.syncId);
    });
    // An ended pass brings no more notes, so waiting replies are released here, after a failure
    // too.
    service.on('syncComplete', () => questions.endPass());
    service.on('syncError', () => questions.endPass());
    service.on('syncStart', () => broadcast('sync:start', undefined));
    service.on('syncProgress', (progress) => broadcast('sync:progress', progress));
    service.on('syncComplete', (result) => broadcast('sync:complete', result));
    service.on('syncError', (error) => broadcast('sync:error', { message: errorMessage(error) }));
  }
}

let instance: SyncIPCHandler | undefined;

export function getInstance(): SyncIPCHandler {
  instance ??= new SyncIPCHandler();
  return instance;
}
