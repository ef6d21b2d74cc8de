import {
  ask,
  type ListenerMember,
  type MembersOf,
  type PageFace,
  type RequestMember,
  type SendMember,
} from './bridgeMembers';
import { aiMembers } from './namespaces/ai';
import { appMenuMembers } from './namespaces/appMenu';
import { attachmentsMembers } from './namespaces/attachments';
import { audioMembers } from './namespaces/audio';
import { backupMembers } from './namespaces/backup';
import { clipperMembers } from './namespaces/clipper';
import { conversationsMembers } from './namespaces/conversations';
import { dataImportMembers } from './namespaces/dataImport';
import { dbMembers } from './namespaces/db';
import { externalFilesMembers } from './namespaces/externalFiles';
import { focusWindowMembers } from './namespaces/focusWindow';
import type { GenericEvents } from './namespaces/genericEvents';
import { imagesMembers } from './namespaces/images';
import { logMembers } from './namespaces/log';
import { longWorkMembers } from './namespaces/longWork';
import { mcpMembers } from './namespaces/mcp';
import { mem0Members } from './namespaces/mem0';
import { networkMembers } from './namespaces/network';
import { notesMembers } from './namespaces/notes';
import { pluginStoreMembers } from './namespaces/pluginStore';
import { proxyMembers } from './namespaces/proxy';
import { settingsMembers } from './namespaces/settings';
import { shortcutsMembers } from './namespaces/shortcuts';
import { sttMembers } from './namespaces/stt';
import { syncMembers } from './namespaces/sync';
import { systemMembers } from './namespaces/system';
import { tagsMembers } from './namespaces/tags';
import { todoReminderMembers } from './namespaces/todoReminder';
import { todosMembers } from './namespaces/todos';
import { whiteboardMembers } from './namespaces/whiteboard';
import { widgetsMembers } from './namespaces/widgets';
import { windowMembers } from './namespaces/window';
import type { pageOnlyRequests } from './namespaces/withoutMember';
import type { NoteWindowOptions, WidgetWindowOptions } from './types/system/window';

/**
 * The protocol between the pages and the core, in one table: each member of `appBridge` with its channel, its
 * arguments and its answer. Pages call what is built from it, handlers are checked against it.
 */
export const bridge = {
  createNoteWindow:
    ask('window:create-note-window')<
      (noteId: number, options?: NoteWindowOptions) => { readonly windowId: string }
    >(),
  createWidgetWindow: ask('window:create-widget-window')<
    (
      instanceId: string,
      options?: WidgetWindowOptions,
    ) => { readonly windowId: string } | { readonly reused: true }
  >(),
  isNoteOpenInWindow:
    ask('window:is-note-open')<
      (noteId: number) => { readonly success: boolean; readonly isOpen: boolean; readonly error?: string }
    >(),
  createTodoWindow: ask('window:create-todo-window')<(payload: unknown) => { readonly windowId: string }>(),
  notes: notesMembers,
  conversations: conversationsMembers,
  tags: tagsMembers,
  todos: todosMembers,
  settings: settingsMembers,
  proxy: proxyMembers,
  backup: backupMembers,
  dataImport: dataImportMembers,
  focusWindow: focusWindowMembers,
  window: windowMembers,
  todoReminder: todoReminderMembers,
  system: systemMembers,
  db: dbMembers,
  log: logMembers,
  longWork: longWorkMembers,
  shortcuts: shortcutsMembers,
  images: imagesMembers,
  whiteboard: whiteboardMembers,
  widgets: widgetsMembers,
  clipper: clipperMembers,
  ai: aiMembers,
  stt: sttMembers,
  audio: audioMembers,
  externalFiles: externalFilesMembers,
  appMenu: appMenuMembers,
  attachments: attachmentsMembers,
  pluginStore: pluginStoreMembers,
  mem0: mem0Members,
  network: networkMembers,
  sync: syncMembers,
  mcp: mcpMembers,
} as const;

type AnyMember = MembersOf<typeof bridge> | MembersOf<typeof pageOnlyRequests>;
type Requests = Extract<AnyMember, RequestMember>;
type Listeners = Extract<AnyMember, ListenerMember>;
type Sends = Extract<AnyMember, SendMember>;

/** Every channel on which a page can ask something. */
export type RequestChannel = Requests['channel'];

/** What a handler gets and answers on a channel. */
export type HandlerSignature<Channel extends RequestChannel> =
  Extract<Requests, { readonly channel: Channel }> extends RequestMember<string, unknown, infer Handler>
    ? Handler
    : never;

type EventsOfMembers = {
  [Event in Listeners as Event['channel']]: Event extends ListenerMember<string, infer Payload>
    ? Payload
    : never;
};

/** Every event that the core pushes, with its payload. */
export type BridgeEvents = EventsOfMembers & GenericEvents;
export type EventChannel = keyof BridgeEvents;

/** One-way messages from pages. */
export type SendChannel = Sends['channel'];
export type SendMessage<Channel extends SendChannel> =
  Extract<Sends, { readonly channel: Channel }> extends SendMember<string, infer Message> ? Message : never;

/** The members that take the channel's name from the page; what they admit stands in `bridgeAdmission`. */
interface GenericMembers {
  invoke(channel: string, ...args: unknown[]): Promise<unknown>;
  on(channel: string, callback: (event: BridgeEvent, payload: unknown) => void): void;
  removeListener(channel: string, callback: (event: BridgeEvent, payload: unknown) => void): void;
  readonly legacyIpc: {
    on(channel: string, callback: (event: BridgeEvent, payload: unknown) => void): void;
    removeAllListeners(channel: string): void;
  };
}

/** Goes first to callbacks that subscribed by name. */
export interface BridgeEvent {
  readonly channel: string;
}

interface LocalMembers {
  readonly system: {
    /** The path of a file that the page received by drop or file input; "" when it is not known (yet). */
    getPathForFile(file: unknown): string;
    /** Pastes where the keyboard is, as its keys do. False in a browser that only shows the page, and can't be asked. */
    paste(): boolean;
  };
}

/** The object that every page finds as `appBridge`. */
export type AppBridge = PageFace<typeof bridge> & GenericMembers & LocalMembers;
