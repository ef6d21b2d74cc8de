import type { ActionOverrides } from '../../../common/types/ai/actionExecution';
import type { PendingAction } from '../../../common/types/ai/conversation';

/** A button whose handler is missing is left out. */
export interface CardHandlers {
  readonly onExecute: (action: PendingAction, overrides?: ActionOverrides) => unknown;
  readonly onDismiss?: (action: PendingAction) => unknown;
  readonly onRestore?: (action: PendingAction) => unknown;
  readonly onRevise?: (action: PendingAction) => unknown;
}

export interface CardProps extends CardHandlers {
  readonly action: PendingAction;
  /** All cards of its reply. */
  readonly cards?: readonly PendingAction[];
  readonly executing?: boolean;
  /** For the floating panel. */
  readonly compact?: boolean;
  /** Its reply is still growing, and the core would not begin it. */
  readonly disabled?: boolean;
}
