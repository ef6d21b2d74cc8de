import { createStore } from 'zustand';
import { errorMessage } from '../../../../common/errorMessage';
import type { SyncConnectionInput, SyncServiceStatus } from '../../../../common/types/sync/syncService';
import type { ToastActions } from '../../../ui/notify/useSnackbar';
import { joinEndings } from '../../../utils/joinEndings';
import type { PanelMessage } from '../PanelAlert';
import {
  emptyWebDavDraft,
  isDirty,
  keepsSavedPassword,
  storedDraft,
  toConnectionInput,
  type WebDavDraft,
} from './draft';

/** With a scope it also stands beside the fields that it is about. */
type WebDavMessage = PanelMessage & { readonly scope?: 'advanced' };

/** While "reporting", work is under way that ends with a message. */
type Activity = 'busy' | 'syncing' | 'testing' | 'saving' | 'cleaningImages' | 'reporting';

interface WebDavPanelState extends Readonly<Record<Activity, boolean>> {
  /** The first reading has ended, well or not. */
  readonly isRead: boolean;
  readonly status?: SyncServiceStatus;
  readonly draft: WebDavDraft;
  readonly message?: WebDavMessage;
  readonly testResult?: WebDavMessage;
  /** Any but "auto" shows the wizard. */
  readonly flow: 'auto' | 'setup' | 'switch';
}

export function panelMode({ flow, status }: WebDavPanelState): 'SETUP' | 'MANAGE' | 'EMPTY' {
  if (flow !== 'auto') return 'SETUP';
  return status?.accountConfigured ? 'MANAGE' : 'EMPTY';
}

/** What the WebDAV page knows and shows. The things that a user does there work on it. */
export class WebDavPanelModel {
  readonly store = createStore<WebDavPanelState>(() => ({
    isRead: false,
    draft: emptyWebDavDraft,
    flow: 'auto',
    busy: false,
    syncing: false,
    testing: false,
    saving: false,
    cleaningImages: false,
    reporting: false,
  }));
  readonly set: (changes: Partial<WebDavPanelState>) => void = this.store.setState;

  constructor(readonly showError: ToastActions['showError']) {}

  get state(): WebDavPanelState {
    return this.store.getState();
  }

  get connection(): SyncConnectionInput {
    const { draft, status } = this.state;
    return toConnectionInput(draft, keepsSavedPassword(draft, status));
  }

  /** Reads the status around every sync. Answers how to stop. */
  follow(): () => void {
    const hear = (syncing: boolean) => () => {
      this.set({ syncing });
      void this.reload();
    };
    const { sync } = appBridge;
    return joinEndings(
      sync.onSyncStart(hear(true)),
      sync.onSyncComplete(hear(false)),
      sync.onSyncError(hear(false)),
    );
  }

  /** What is being typed stays whole: a new password must not end up beside the old server. */
  readonly reload = async (): Promise<void> => {
    try {
      const status = await appBridge.sync.getConfig();
      const { flow, draft, status: before } = this.state;
      const isTyping = flow !== 'auto' || isDirty(draft, before);
      this.set({ isRead: true, status, draft: isTyping ? draft : storedDraft(status) });
    } catch (error) {
      console.error('加载同步状态失败:', error);
      this.set({ isRead: true });
      this.showError(error, '加载同步状态失败');
    }
  };

  readonly setDraft = (changes: Partial<WebDavDraft>): void => {
    const { draft, testResult } = this.state;
    // A test that passed says nothing about other values.
    this.set({
      draft: { ...draft, ...changes },
      testResult: testResult?.type === 'error' ? testResult : undefined,
    });
  };

  /** Back to what is stored, with the wizard closed. */
  dropDraft(): void {
    this.set({ flow: 'auto', testResult: undefined, draft: storedDraft(this.state.status) });
  }

  tell(type: WebDavMessage['type'], text: string, scope?: WebDavMessage['scope']): void {
    this.set({ message: { type, text, scope } });
  }

  async during<Result>(activity: Activity, work: () => Promise<Result>): Promise<Result> {
    this.set({ [activity]: true });
    try {
      return await work();
    } finally {
      this.set({ [activity]: false });
    }
  }

  /** Empties the banner for the work's own report. A failure stands there behind `prefix`. */
  async attempt(prefix: string, work: () => Promise<void>, scope?: WebDavMessage['scope']): Promise<void> {
    this.set({ message: undefined });
    await this.during('reporting', () =>
      work().catch((error) => this.tell('error', prefix + errorMessage(error), scope)),
    );
  }
}
