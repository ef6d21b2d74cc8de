import type { WidgetManifest, WidgetPermission } from '../../../../common/types/widgets/widget';
import type { WidgetDAO } from '../../../dao/WidgetDAO';
import type { Clipboard, Dialogs } from '../../../shell';
import type { AIService } from '../../aiService/AIService';
import type { NoteService } from '../../notes/NoteService';
import type { TodosForPrograms } from '../../todos/TodoService';
import type { Approvals } from '../Approvals';
import type { DailyQuota } from '../DailyQuota';
import type { LiveManifests } from '../LiveManifests';
import type { WidgetNet } from '../net/WidgetNet';
import type { WidgetScheduler } from '../scheduler/WidgetScheduler';
import type { WidgetDrafts } from '../WidgetDrafts';
import type { WidgetEvents } from '../WidgetEvents';
import type { WidgetStorage } from '../WidgetStorage';

/** As the widget's code has sent them: anything. */
export type Params = Readonly<Record<string, unknown>>;

/** Who calls. The page that shows the frame says so, never the widget. */
export interface RuntimeContext {
  /** The instance or the draft, which owns the records. */
  readonly scopeId: string;
  /** A draft of a new widget stands for that widget itself. */
  readonly widgetId: string;
  readonly manifest: WidgetManifest;
  readonly draft: boolean;
  readonly placement: string;
}

export interface WidgetCall {
  readonly permission?: WidgetPermission;
  /** For what it asks. It writes nothing into the database then, and need not wait for it. */
  readonly asks?: 'data' | 'network';
  run(params: Params, caller: RuntimeContext, services: CallServices): unknown;
}

export type WidgetCalls = Readonly<Record<string, WidgetCall>>;

export interface WidgetNotification {
  readonly title: string;
  readonly body: string;
  readonly widgetId: string;
  readonly instanceId: string;
}

export type ShowNotification = (notification: WidgetNotification) => void;

/** What widgets can reach of the rest of the program. */
export interface OutsideServices {
  readonly noteService: NoteService;
  readonly todoService: TodosForPrograms;
  readonly aiService?: Pick<AIService, 'chat'>;
  readonly showNotification: ShowNotification;
  readonly dialogs: Pick<Dialogs, 'showOpenDialog' | 'showSaveDialog'>;
  readonly clipboard: Pick<Clipboard, 'writeText'>;
  readonly net: WidgetNet;
  readonly dao: WidgetDAO;
}

export interface CallServices extends OutsideServices {
  readonly manifests: LiveManifests;
  readonly drafts: WidgetDrafts;
  readonly storage: WidgetStorage;
  readonly approvals: Approvals;
  readonly aiQuota: DailyQuota;
  readonly notifyQuota: DailyQuota;
  readonly scheduler: WidgetScheduler;
  readonly events: WidgetEvents;
}
