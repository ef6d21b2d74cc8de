import type { PerSecond } from '../../../../common/PerSecond';
import type { PluginPermission } from '../../../../common/types/plugins/plugin';
import type { StoreEvent } from '../../../../common/types/plugins/pluginStore';
import type { NoteDAO } from '../../../dao/NoteDAO';
import type { PluginStorageDAO } from '../../../dao/PluginStorageDAO';
import type { TodoDAO } from '../../../dao/TodoDAO';
import type { Shell } from '../../../shell';
import type { Broadcast } from '../../../utils/windows/broadcast';
import type { AIService } from '../../aiService/AIService';
import type { ClipService } from '../../clipper/ClipService';
import type { Mem0Service } from '../../memory/Mem0Service';
import type { NoteService } from '../../notes/NoteService';
import type { STTService } from '../../stt/STTService';
import type { TagService } from '../../tags/TagService';
import type { ReadTodos } from '../../todos/ReadTodos';
import type { InstalledPlugin } from '../packages/InstalledPlugins';
import type { PluginFolders } from '../packages/PluginFolders';
import type { ReadablePaths } from './ReadablePaths';

export interface RequestServices {
  readonly noteDAO?: NoteDAO;
  readonly noteService?: NoteService;
  readonly todoDAO?: TodoDAO;
  readonly tagService?: TagService;
  readonly clipService?: ClipService;
  readonly aiService?: AIService;
  readonly sttService?: STTService;
  readonly mem0Service?: Mem0Service;
}

/** What the requests of all plugins are answered with. */
export interface Surroundings {
  readonly shell: Shell;
  readonly services: RequestServices;
  readonly folders: PluginFolders;
  readonly storageDAO: PluginStorageDAO;
  readonly broadcast: Broadcast;
  emit(event: StoreEvent): void;
}

/** What is remembered of a plugin until its thread ends. */
export interface Session {
  readonly paths: ReadablePaths;
  /** Event types by listener id. */
  readonly listeners: Map<string, string>;
  /** What it has put on the screen. */
  readonly appearances: PerSecond;
  readonly readTodos: ReadTodos;
}

export interface Caller extends Surroundings, Session {
  readonly plugin: InstalledPlugin;
}

export type Fields = Readonly<Record<string, unknown>>;

export interface Action {
  readonly permission?: PluginPermission;
  run(payload: Fields, caller: Caller): unknown;
}

export interface Scope {
  /** Tested before the action is looked at. */
  readonly permission?: PluginPermission;
  /** Throws when a service is missing that counts before the action and its permission. */
  checkService?(caller: Caller, action: string): unknown;
  /** What is said of an action that doesn't exist, before its name. */
  readonly unknownAction: string;
  readonly actions: Readonly<Record<string, Action>>;
}
