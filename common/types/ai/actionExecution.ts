import type { PendingAction, ToolArguments } from './conversation';

/** What a card holds of its action: enough to carry it out when the core has forgotten it. */
export type ActionSnapshot = Pick<PendingAction, 'name' | 'args' | 'context'>;

/** What the user changed on the card: the todos of "create_todos", the edits of "edit_notes". */
export interface ActionOverrides {
  readonly todos?: readonly ToolArguments[];
  readonly edits?: readonly ToolArguments[];
}

export type ActionExecution =
  | {
      readonly success: true;
      /** As it was carried out, the user's changes included. */
      readonly action: ActionSnapshot;
      readonly result: ToolResult;
    }
  | {
      readonly success: false;
      readonly error: string;
      readonly action?: ActionSnapshot;
      readonly result?: ToolResult;
    };

/** What a tool answered. Each tool has more fields of its own. */
export interface ToolResult {
  readonly message?: string;
  readonly error?: string;
  readonly id?: number;
  /** Tools that link todos to a note repeat the id they were given, which may be a sync id. */
  readonly noteId?: number | string | null;
  readonly note_id?: number;
  /** Settings that the page has to apply. */
  readonly settingsChanges?: readonly AcceptedSetting[];
  readonly [field: string]: unknown;
}

/** A change of a setting that the assistant proposed and the user accepted. */
export interface AcceptedSetting {
  readonly key: string;
  readonly value: string | number | boolean;
}

/** Progress of a long-running tool, one piece at a time. */
export type StepChunk =
  | {
      readonly type: 'step_start';
      readonly stepId: string;
      readonly parentId?: string | null;
      readonly stepType?: string;
      readonly title?: string;
      readonly meta?: StepMeta;
    }
  | { readonly type: 'step_token'; readonly stepId: string; readonly token?: string }
  | {
      readonly type: 'step_update';
      readonly stepId: string;
      readonly title?: string;
      readonly status?: string;
      readonly meta?: StepMeta;
    }
  | {
      readonly type: 'step_end';
      readonly stepId: string;
      readonly title?: string;
      readonly status?: string;
      readonly content?: string;
      readonly meta?: StepMeta;
    };

type StepMeta = Readonly<Record<string, unknown>>;

export interface ActionProgress {
  readonly actionId: string;
  readonly chunk: StepChunk;
}
