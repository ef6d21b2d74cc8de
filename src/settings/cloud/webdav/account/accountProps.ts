import type { SyncServiceStatus } from '../../../../../common/types/sync/syncService';
import type { PanelMessage } from '../../PanelAlert';
import type { WebDavDraft } from '../draft';
import type { WebDavHandlers } from '../useWebDavPanel';

/** What the sections of a stored account draw from. */
export interface WebDavAccountProps {
  readonly syncStatus: SyncServiceStatus;
  readonly draft: WebDavDraft;
  readonly setDraft: (changes: Partial<WebDavDraft>) => void;
  /** The account itself is being changed. */
  readonly loading: boolean;
  readonly testing: boolean;
  readonly syncing: boolean;
  readonly cleaningImages: boolean;
  readonly advancedMessage: PanelMessage | undefined;
  readonly handlers: WebDavHandlers;
}
