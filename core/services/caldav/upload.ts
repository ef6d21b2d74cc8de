import { dueDay } from '../../../common/dueDay';
import { errorMessage } from '../../../common/errorMessage';
import type { LocalDay } from '../../../common/types/stored';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { RepeatUtils } from '../../utils/repeatUtils';
import { takeTurns } from '../../utils/time/takeTurns';
import { parseTimestamp } from '../sync/storage/times';
import { isScheduled } from '../todos/completion';
import { adoptItem } from './adopt';
import { asFolder, RefusedError } from './CalDAVClient';
import type { CalDAVRun } from './CalDAVRun';
import { followDue } from './dueDates';
import { explainFailure } from './explainFailure';
import { ITEM_FIELDS, type ItemField, type TodoItem } from './ItemFormat';
import { createUid, fileNameOf, stampOf } from './itemNames';

/** These come from a gateway, behind which the server may well have done the work. */
const UNCERTAIN_STATUSES: readonly number[] = [502, 504];

/** Writes what has changed in the todos to the calendar. Answers how many were written. */
export async function syncLocalToRemote(run: CalDAVRun): Promise<number> {
  const todos = run.todos.findAll({ includeCompleted: true });
  await findKnownItems(run, todos);
  const newIds = nameNewItems(run, todos);
  const count = await writeItems(run, todos, (todo, uid) =>
    newIds.has(todo.id)
      ? createCalendarEvent(run, todo, uid)
      : updateCalendarEvent(run, todo, uid, run.records.changedFields(uid, todo)),
  );
  console.log(`[CalDAV] 上传完成: ${count}/${todos.length}`);
  return count;
}

/** Asks no server. */
export function hasUnsent({
  todos,
  mappings,
  records,
}: Pick<CalDAVRun, 'todos' | 'mappings' | 'records'>): boolean {
  return todos.findAll({ includeCompleted: true }).some((todo) => {
    const uid = mappings.itemOf(todo.id);
    return uid === undefined || records.changedFields(uid, todo).length > 0;
  });
}

/** A repeating todo's item stands for its next day. */
export async function reopenItems(run: CalDAVRun): Promise<void> {
  if (run.tickedElsewhere.length === 0) return;
  await writeItems(run, run.tickedElsewhere, (todo, uid) =>
    updateCalendarEvent(run, todo, uid, ['is_completed', 'due_date']),
  );
}

/** One after the other. */
async function writeItems(
  run: CalDAVRun,
  todos: readonly TodoRecord[],
  write: (todo: TodoRecord, uid: string) => Promise<boolean>,
): Promise<number> {
  let count = 0;
  for (const todo of todos) {
    try {
      if (await write(todo, run.mappings.itemOf(todo.id) ?? '')) count += 1;
    } catch (error) {
      console.error(`[CalDAV] 上传待办 ${todo.id} 失败:`, errorMessage(error));
      run.errors.push(`待办“${todo.content}”未写入日历：${explainFailure(error)}`);
      run.atStart.protect(todo.id);
    }
  }
  run.mappings.save();
  run.records.save();
  return count;
}

/**
 * Items without an address in this calendar may lie in it all the same: it can be the old one behind another address, or the
 * database can be older than the calendar's items. Written as new ones they would lose their alarms, repeat rules and
 * parents, or come a second time.
 */
async function findKnownItems(run: CalDAVRun, todos: readonly TodoRecord[]): Promise<void> {
  const { client, calendarUrl, format, mappings, records } = run;
  const uids = todos.flatMap(({ id }) => mappings.itemOf(id) ?? []);
  const missing = new Set(uids.filter((uid) => !records.addressOf(uid, calendarUrl)));
  const isNewHere = run.withoutItem.size > 0 && !records.hasItemsIn(calendarUrl);
  if (missing.size === 0 && !isNewHere) return;
  const letOthersIn = takeTurns();
  for await (const objects of client.listTodoObjects(calendarUrl)) {
    for (const { url, text } of objects) {
      await letOthersIn();
      const uid = format.readUid(text);
      if (uid && (missing.has(uid) || (isNewHere && adoptReadable(run, text))))
        records.setAddress(uid, calendarUrl, url);
    }
  }
}

/** The download tells of an item that can't be read. */
function adoptReadable(run: CalDAVRun, text: string): TodoRecord | undefined {
  try {
    return adoptItem(run, run.format.read(text));
  } catch {
    return undefined;
  }
}

/** Stored before anything is sent: after a lost reply or the program's end, no todo gets a second item. */
function nameNewItems({ mappings, records }: CalDAVRun, todos: readonly TodoRecord[]): ReadonlySet<number> {
  const newTodos = todos.filter(({ id }) => mappings.itemOf(id) === undefined);
  if (newTodos.length === 0) return new Set();
  const known = records.listUids();
  for (const todo of newTodos) mappings.add(todo.id, known.get(stampOf(todo)) ?? createUid(todo));
  mappings.save();
  return new Set(newTodos.map(({ id }) => id));
}

async function createCalendarEvent(run: CalDAVRun, todo: TodoRecord, uid: string): Promise<boolean> {
  try {
    await run.client.create(run.calendarUrl, fileNameOf(uid), run.format.write(todo, uid));
  } catch (error) {
    if (error instanceof RefusedError && error.status === 412) return updateKnownItem(run, todo, uid);
    if (error instanceof RefusedError && !UNCERTAIN_STATUSES.includes(error.status)) {
      run.mappings.remove(todo.id);
    }
    throw error;
  }
  remember(run, todo, uid, ownAddress(run, uid));
  console.log('[CalDAV] 创建事件成功:', uid);
  return true;
}

/** It is there already: the database is an older copy, which doesn't know of it. */
function updateKnownItem(run: CalDAVRun, todo: TodoRecord, uid: string): Promise<boolean> {
  run.records.setAddress(uid, run.calendarUrl, ownAddress(run, uid));
  return updateCalendarEvent(run, todo, uid, ITEM_FIELDS);
}

/** False when there is nothing to write. */
async function updateCalendarEvent(
  run: CalDAVRun,
  todo: TodoRecord,
  uid: string,
  changed: readonly ItemField[],
): Promise<boolean> {
  const { client, calendarUrl, format, records } = run;
  const known = records.addressOf(uid, calendarUrl);
  if (known && changed.length === 0) return false;

  const address = known ?? ownAddress(run, uid);
  const write = async (): Promise<readonly ItemField[]> => {
    const current = known ? await client.read(known) : undefined;
    if (!current) {
      await client.update({ url: address, text: format.write(todo, uid) });
      return ITEM_FIELDS;
    }
    const item = format.read(current.text);
    const isDoneTwice = Boolean(todo.is_completed) && item !== undefined && wasDoneThere(run, todo, item);
    const isDayDone = item !== undefined && wasDoneHere(todo, item);
    const isOver = item !== undefined && wasRoundDoneThere(run, todo, item);
    const theirs = findLaterFields(run, todo, item);
    const fields = changed.filter((field) => {
      if (field === 'due_date' && isOver) return false;
      // What is done comes on its next day, whatever others have made of this one.
      if (field === 'due_date' && isDayDone) return true;
      return !theirs.includes(field) && !(isDoneTwice && field === 'is_completed');
    });
    // Left done, it would count as done on its next day, too.
    if (isDayDone && item.isCompleted && fields.includes('due_date')) fields.push('is_completed');
    if (fields.length > 0)
      await client.update({ ...current, text: format.amend(current.text, todo, fields) });
    return fields;
  };
  const written = await write().catch((error) => {
    // Another computer has just written it.
    if (error instanceof RefusedError && error.status === 412) return write();
    throw error;
  });
  remember(run, todo, uid, address, written);
  console.log('[CalDAV] 更新事件成功:', uid);
  return true;
}

/**
 * What another program has changed after the todo. Only a database that was put back has older changes than the calendar, and
 * a computer that was off for long.
 */
function findLaterFields(
  { records }: CalDAVRun,
  todo: TodoRecord,
  item: TodoItem | undefined,
): readonly ItemField[] {
  return item && item.changedAt > parseTimestamp(todo.updated_at) ? records.changedThere(item) : [];
}

/** Somebody else has done the same day of a repeating todo. Moved on once more, it would skip one. */
function wasDoneThere({ records }: CalDAVRun, { due_date }: TodoRecord, item: TodoItem): boolean {
  if (item.repeats) return records.hasSameDue(item) === false;
  const day = dueDay(due_date);
  return day !== null && day <= item.doneOn && day < (dayOf(item) ?? '');
}

/** A repeating todo was done elsewhere, and put off here by who didn't know. It would be due again. */
function wasRoundDoneThere({ records }: CalDAVRun, { due_date }: TodoRecord, item: TodoItem): boolean {
  const day = dueDay(due_date);
  const isNews = records.hasSameDue(item) === false && records.wasTickedSince(item);
  return isNews && day !== null && day < (dayOf(item) ?? '');
}

/**
 * The item stands for a day on which a repeating todo was done here, or for one before it. Who didn't know may also have put it
 * off to a later day, if it isn't done there, too.
 */
function wasDoneHere(todo: TodoRecord, item: TodoItem): boolean {
  const day = dayOf(item);
  if (!day || !isScheduled(todo)) return false;
  const last = RepeatUtils.parseCompletions(todo.completions).sort().at(-1) ?? '';
  const isPutOff = last > item.doneOn && !item.isCompleted && day < (dueDay(todo.due_date) ?? '');
  return last >= day || isPutOff;
}

function dayOf({ due }: TodoItem): LocalDay | null {
  return dueDay(followDue(null, due));
}

function ownAddress({ calendarUrl }: CalDAVRun, uid: string): string {
  return asFolder(calendarUrl) + fileNameOf(uid);
}

/** Only once it is written: an item without a record is written again. */
function remember(
  { calendarUrl, records }: CalDAVRun,
  todo: TodoRecord,
  uid: string,
  address: string,
  written: readonly ItemField[] = ITEM_FIELDS,
): void {
  records.setAddress(uid, calendarUrl, address);
  records.setWritten(uid, todo, written);
}
