import { DAY_MS } from '../../../../../common/durations';
import type { SyncManifestEntry } from '../../../../../common/types/sync/sync';
import { validateTodos } from '../../payloadValidation';
import { type ListedTodo, type TodoItem, withoutRowId } from '../../records';
import { publishShared, readShared } from '../../sharedFiles';
import { parseTimestamp } from '../../storage/times';
import { calculateTodosHash } from '../../utils/hash';
import { downloadTodoAssets, uploadTodoAssets } from '../assets/textAssets';
import { latestChange, listEntry } from '../manifest/localManifest';
import { TODOS_ID } from '../manifest/manifest';
import type { Pass } from '../Pass';
import type { SyncTask } from '../planning/tasks';
import { getRemotePath } from '../remoteFolder';
import { rememberAlikeTodos } from './alikeTodos';

/** The later version of each todo wins whole, the local one at equal times. A remote winner stays the very same object. */
export function mergeTodoLists(local: readonly TodoItem[], remote: readonly ListedTodo[]) {
  const byId = new Map<string, ListedTodo>(local.map((todo) => [todo.id, withoutRowId(todo)]));
  for (const todo of remote) {
    const own = byId.get(todo.id);
    if (!own || parseTimestamp(todo.updated_at) > parseTimestamp(own.updated_at)) byId.set(todo.id, todo);
  }
  return { byId };
}

/** The server first, the database after it: wherever this breaks off, the next merge comes to the same list. */
export async function executeMergeTodos(pass: Pass, task: SyncTask): Promise<void> {
  const { log } = pass;
  log.info('[MergeTodos] 开始合并 todos');
  const remote = validateTodos(await readShared(pass, task.remotePath));
  const { byId } = mergeTodoLists([...pass.storage.getAllTodos().values()], remote);
  const merged = [...byId.values()];
  await downloadTodoAssets(pass, remote);
  await uploadTodoAssets(pass, merged);
  if (calculateTodosHash(merged) !== calculateTodosHash(remote)) {
    await publishShared(pass, task.remotePath, merged);
    log.info(`[MergeTodos] 上传成功 ${merged.length} 条 todos`);
  }
  task.uploadedTodos = merged;

  const winners = remote.filter((todo) => byId.get(todo.id) === todo);
  applyRemoteTodos(pass, winners, task.cachedEntry);
  rememberAlikeTodos(pass, merged);
  log.info(`[MergeTodos] 已写入 ${winners.length} 条远端胜出的 todos 到本地`);
}

/** Todos that the list lacks stay: only a deletion that it names removes one. */
export async function downloadTodos(pass: Pass, { remotePath, cachedEntry }: SyncTask): Promise<void> {
  const remote = validateTodos(await readShared(pass, remotePath));
  pass.log.info(`[Download] 下载了 ${remote.length} 个 todos`);
  const dated = remote.map((todo) => {
    const updated_at = todo.updated_at || pass.now();
    return { ...todo, updated_at, created_at: todo.created_at || updated_at };
  });
  await downloadTodoAssets(pass, dated);
  applyRemoteTodos(pass, dated, cachedEntry);
  rememberAlikeTodos(pass, remote);
}

export async function uploadTodos(pass: Pass, local: Iterable<TodoItem>): Promise<void> {
  const todos = [...local].map(withoutRowId);
  await uploadTodoAssets(pass, todos);
  await publishShared(pass, getRemotePath(pass, TODOS_ID), todos);
}

/** What had changed here when the lists last agreed, as `known` tells, was known to whoever changed one since. */
export function applyRemoteTodos(
  { storage, events, now }: Pass,
  todos: readonly ListedTodo[],
  known?: SyncManifestEntry,
): void {
  // The time of a clock that runs ahead tells nothing.
  storage.applyTodos(todos, known && known.t <= now() ? known.t : 0);
  if (todos.length > 0) events.emit('localDataChanged', { kind: 'todos' });
}

/** A changed list gets a time after that of the server's, or devices that go by time would never fetch it. */
export function mergedTodosEntry(
  { now, log, deviceId }: Pick<Pass, 'now' | 'log' | 'deviceId'>,
  { uploadedTodos, remoteEntry }: Pick<SyncTask, 'uploadedTodos' | 'remoteEntry'>,
): SyncManifestEntry {
  if (!uploadedTodos) {
    const error = new Error('缺少已上传待办快照');
    log.error('[Commit] 计算已上传待办 hash 失败', error);
    throw error;
  }
  const h = calculateTodosHash(uploadedTodos);
  const remoteTime = remoteEntry?.t ?? 0;
  let t = Math.max(latestChange(uploadedTodos), remoteTime);
  if (h !== remoteEntry?.h && t === remoteTime) t = Math.max(remoteTime + 1, now());
  // A clock that runs far ahead must not publish a time that nobody can beat.
  const cap = now() + DAY_MS;
  if (t > cap) log.info(`[Commit] global_todos t (${t}) 超过当前+24h，已截断到 ${cap}`);
  return { ...listEntry(Math.min(t, cap), h), dev: deviceId };
}
