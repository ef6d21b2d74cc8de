import { DAY_MS } from '../../../../../common/durations';
import type { SyncManifestEntry } from '../../../../../common/types/sync/sync';
import { jsonOrNothing } from '../../../../utils/jsonOrNothing';
import { validateTodos } from '../../payloadValidation';
import { type ListedTodo, type TodoItem, withoutRowId } from '../../records';
import { publishShared, readShared } from '../../sharedFiles';
import { textOf } from '../../storage/AgreedTodos';
import { isAsListed, joinListed } from '../../storage/joinTodos';
import { parseTimestamp } from '../../storage/times';
import { doubtWords, uniteTodos } from '../../storage/uniteTodos';
import { calculateTodosHash } from '../../utils/hash';
import { isConcurrentWrite } from '../../webdav/errors';
import { downloadTodoAssets, uploadTodoAssets } from '../assets/textAssets';
import { growTodosOutOf } from '../manifest/lineage';
import { latestChange, listEntry } from '../manifest/localManifest';
import { TODOS_ID } from '../manifest/manifest';
import type { Pass } from '../Pass';
import type { SyncTask } from '../planning/tasks';
import { getRemotePath } from '../remoteFolder';
import { rememberAlikeTodos } from './alikeTodos';

/**
 * Joins what both sides have changed, as far as `agreed` tells what they had in common. Otherwise the later version of a todo
 * wins, the local one at equal times, with the words and the work of the other. A remote winner stays the very same object.
 */
export function mergeTodoLists(
  local: readonly TodoItem[],
  remote: readonly ListedTodo[],
  agreed: ReadonlyMap<string, string> = new Map(),
  former: ReadonlyMap<string, string> = new Map(),
) {
  const own = new Map(local.map((todo) => [todo.id, todo]));
  const byId = new Map<string, ListedTodo>(local.map((todo) => [todo.id, withoutRowId(todo)]));
  /** Those that change something here. */
  const news: ListedTodo[] = [];
  for (const listed of remote) {
    const known = own.get(listed.id);
    const joined = joinListed(agreed.get(listed.id), known, listed);
    const todo = agreed.has(listed.id) ? listed : uniteTodos(known, listed, former.get(listed.id));
    const isNews = joined
      ? joined !== known
      : !known || parseTimestamp(todo.updated_at) > parseTimestamp(known.updated_at);
    if (!isNews) continue;
    news.push(todo);
    byId.set(todo.id, joined && !isAsListed(joined, todo) ? withoutRowId(joined) : todo);
  }
  return { byId, news };
}

/**
 * The database first, the server after it: wherever this breaks off, the next merge finds here what it has taken from the
 * server, and counts no time of work twice.
 */
export async function executeMergeTodos(pass: Pass, task: SyncTask): Promise<void> {
  const { log, storage } = pass;
  log.info('[MergeTodos] 开始合并 todos');
  const remote = validateTodos(await readShared(pass, task.remotePath));
  const h = calculateTodosHash(remote);
  const isNamed = h === task.remoteEntry?.h;
  task.todoOrigins = isNamed ? [task.remoteEntry] : [{ h }, task.cachedEntry];
  storage.agreeOnSentTodos((sent) => sent === h);
  storage.takeCreationTimes(remote);
  const known = storage.getAgreedTodos();
  const isOwn = remote.every((todo) => known.get(todo.id) === textOf(todo));
  const local = storage.getAllTodos();
  // Two devices can send their lists at one moment, and whoever did so last hasn't seen the other one.
  const isSure = known.size > 0 && (isNamed || isOwn);
  const agreed = isSure ? known : doubtWords([known, storage.guessAgreedTodos()], local, remote);
  const { byId, news } = mergeTodoLists([...local.values()], remote, agreed, storage.getFormerTodos());
  const merged = [...byId.values()];
  await downloadTodoAssets(pass, remote);
  await uploadTodoAssets(pass, merged);
  applyRemoteTodos(pass, news, task.cachedEntry, remote, local, agreed);
  log.info(`[MergeTodos] 已写入 ${news.length} 条远端胜出的 todos 到本地`);
  // It may yet be replaced by somebody who hasn't seen it.
  if (!isNamed) storage.doubtAgreedTodos();
  const isNews = calculateTodosHash(merged) !== h;
  if (isNews || !isNamed)
    await storage.publishTodos(merged, async () => {
      if (isNews) await publishShared(pass, task.remotePath, merged);
    });
  if (isNews) log.info(`[MergeTodos] 上传成功 ${merged.length} 条 todos`);
  task.uploadedTodos = merged;
  rememberAlikeTodos(pass, merged);
}

/** Todos that the list lacks stay: only a deletion that it names removes one. */
export async function downloadTodos(
  pass: Pass,
  task: SyncTask,
  local: ReadonlyMap<string, TodoItem>,
): Promise<void> {
  const { remotePath, cachedEntry } = task;
  const remote = validateTodos(await readShared(pass, remotePath));
  if (calculateTodosHash(remote) !== task.remoteEntry?.h) return executeMergeTodos(pass, task);
  pass.log.info(`[Download] 下载了 ${remote.length} 个 todos`);
  const dated = remote.map((todo) => {
    const updated_at = todo.updated_at || pass.now();
    return { ...todo, updated_at, created_at: todo.created_at || updated_at };
  });
  await downloadTodoAssets(pass, dated);
  applyRemoteTodos(pass, dated, cachedEntry, remote, local);
  rememberAlikeTodos(pass, remote);
}

/** Another device may have sent its list a moment ago, and the index doesn't tell of it yet. */
export async function sendTodos(pass: Pass, task: SyncTask, local: Iterable<TodoItem>): Promise<void> {
  const { client, storage } = pass;
  const { remotePath, remoteEntry } = task;
  const isKnown = (text: string) => {
    if (!remoteEntry || storage.isAgreedTodoFile(text)) return remoteEntry !== undefined;
    const listed = jsonOrNothing(text);
    return !Array.isArray(listed) || calculateTodosHash(listed) === remoteEntry.h; // Half of a list is written over.
  };
  try {
    await client.prepareWrite(remotePath, isKnown);
  } catch (error) {
    if (!remoteEntry || !isConcurrentWrite(error)) throw error;
    return executeMergeTodos(pass, task);
  }
  await uploadTodos(pass, local);
}

export async function uploadTodos(pass: Pass, local: Iterable<TodoItem>): Promise<void> {
  const todos = [...local].map(withoutRowId);
  await uploadTodoAssets(pass, todos);
  await pass.storage.publishTodos(todos, () => publishShared(pass, getRemotePath(pass, TODOS_ID), todos));
}

/** What had changed here when the lists last agreed, as `known` tells, was known to whoever changed one since. */
export function applyRemoteTodos(
  { storage, events, now }: Pass,
  todos: readonly ListedTodo[],
  known: SyncManifestEntry | undefined,
  listed: readonly ListedTodo[],
  local: ReadonlyMap<string, TodoItem>,
  agreed?: ReadonlyMap<string, string>,
): void {
  // The time of a clock that runs ahead tells nothing.
  storage.applyTodos(todos, known && known.t <= now() ? known.t : 0, listed, local, agreed);
  if (todos.length > 0) events.emit('localDataChanged', { kind: 'todos' });
}

/** A changed list gets a time after that of the server's, or devices that go by time would never fetch it. */
export function mergedTodosEntry(
  { now, log, deviceId }: Pick<Pass, 'now' | 'log' | 'deviceId'>,
  {
    uploadedTodos,
    remoteEntry,
    todoOrigins = [],
  }: Pick<SyncTask, 'uploadedTodos' | 'remoteEntry' | 'todoOrigins'>,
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
  return { ...listEntry(Math.min(t, cap), h), dev: deviceId, ...growTodosOutOf(h, ...todoOrigins) };
}
