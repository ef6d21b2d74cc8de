/*
 * Answers the requests of plugins by looking up the scope and action they name and running that
 * action. Before anything runs, `answer` checks the scope's permission, its service, the action's
 * existence and the action's own permission, in this order. Handlers get the program's services,
 * the plugin and its session in one `caller`. The session carries state from one request to the
 * next until `endSession` drops it.
 */
import { fieldsOf } from '../../../../common/isRecord';
import { PerSecond } from '../../../../common/PerSecond';
import type { PluginPermission } from '../../../../common/types/plugins/plugin';
import { TodoDAO } from '../../../dao/TodoDAO';
import { answerInTurn } from '../../answerInTurn';
import { ReadTodos } from '../../todos/ReadTodos';
import type { PluginRequest } from '../messages';
import type { InstalledPlugin } from '../packages/InstalledPlugins';
import { ai } from './ai';
import { analytics } from './analytics';
import { clipboard } from './clipboard';
import { clips } from './clips';
import { events } from './events';
import { filesystem } from './filesystem';
import { mem0 } from './mem0';
import { network } from './network';
import { notes } from './notes';
import { notifications } from './notifications';
import { ReadablePaths } from './ReadablePaths';
import { search } from './search';
import { storage } from './storage';
import { stt } from './stt';
import { tags } from './tags';
import { theme } from './theme';
import { todos } from './todos';
import type { Scope, Session, Surroundings } from './types';
import { ui } from './ui';
import { programOf } from './values';

/**
 * The keys are the scope names that plugins send, so renaming one breaks the plugins that use it.
 */
const SCOPES: Readonly<Record<string, Scope>> = {
  notes,
  todos,
  tags,
  search,
  analytics,
  clips,
  network,
  ui,
  notifications,
  clipboard,
  filesystem,
  events,
  ai,
  stt,
  mem0,
  theme,
  storage,
};

/** The one door through which plugins reach the program. */
export class PluginRequests {
  private readonly sessions = new Map<string, Session>();

  constructor(private readonly surroundings: Surroundings) {}

  async answer(plugin: InstalledPlugin, request: PluginRequest): Promise<unknown> {
    const scope = findOwn(SCOPES, request.scope);
    if (!scope) throw new Error(`未知的 RPC scope: ${request.scope}`);
    // The later spreads win, so the session and the plugin can't be replaced by a field of the
    // surroundings.
    const caller = { ...this.surroundings, ...this.sessionOf(plugin.id), plugin };
    assertPermission(plugin, scope.permission);
    // Services are checked after the permission, so a plugin without the right is told about the
    // right and not about the service.
    scope.checkService?.(caller, request.action);
    const action = findOwn(scope.actions, request.action);
    if (!action) throw new Error(`${scope.unknownAction}: ${request.action}`);
    assertPermission(plugin, action.permission);
    const run = () => action.run(fieldsOf(request.payload), caller);
    // Plugins write into the database only by a right that says so.
    const asks = !(action.permission ?? scope.permission)?.endsWith(':write');
    // An action's permission takes precedence over its scope's. With `notes:write`, `asks` is
    // false; with `ai:inference` or no permission at all it is true. A handler that returns
    // nothing answers with null.
    return (await answerInTurn(asks, run)) ?? null;
  }

  /**
   * The plugin's next request starts a new session, in which files picked earlier have to be
   * picked again.
   */
  endSession(pluginId: string): void {
    this.sessions.delete(pluginId);
    this.surroundings.services.noteService?.readNotes.forget(programOf({ plugin: { id: pluginId } }));
  }

  private sessionOf(pluginId: string): Session {
    const session = this.sessions.get(pluginId) ?? {
      paths: new ReadablePaths(),
      listeners: new Map(),
      appearances: new PerSecond(),
      readTodos: new ReadTodos(this.surroundings.services.todoDAO ?? new TodoDAO()),
    };
    this.sessions.set(pluginId, session);
    return session;
  }
}

/**
 * A scope or action without a permission passes, so leaving the field out opens it to every
 * plugin.
 */
function assertPermission({ id, state }: InstalledPlugin, permission?: PluginPermission): void {
  if (permission && !state.permissions[permission]) throw new Error(`插件 ${id} 没有权限: ${permission}`);
}

/**
 * A plain lookup would also find inherited names: `constructor` would yield a function instead of
 * undefined.
 */
function findOwn<Value>(table: Readonly<Record<string, Value>>, name: string): Value | undefined {
  return Object.hasOwn(table, name) ? table[name] : undefined;
}
