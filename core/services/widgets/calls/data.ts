/*
 * Reads and changes the records of widgets, and lets the assistant add some. Calls on records
 * first settle on a target of instance and collection: toRead also accepts another instance if the
 * manifest imports the collection, toWrite only the caller's own. Changes are announced after the
 * DAO has made them, so a failed write sends no event. None of these calls names a permission, so
 * they also work in drafts and before approval.
 */
import { fieldsOf, isRecord } from '../../../../common/isRecord';
import type { WidgetRecord } from '../../../../common/types/widgets/widget';
import { textOf } from '../../../utils/givenValues';
import { orNotFound, WidgetError } from '../WidgetError';
import { NO_INSTANCE } from '../WidgetInstances';
import { queryRecords } from './query';
import type { CallServices, Params, RuntimeContext, WidgetCalls } from './types';

export const MAX_INSERT = 1000;

export const dataCalls: WidgetCalls = {
  'data.query': {
    asks: 'data',
    run: (params, caller, services) =>
      queryRecords(services.dao.listRecords(...toRead(params, caller, services)), params),
  },
  'data.get': {
    asks: 'data',
    run: (params, caller, services) =>
      services.dao.getRecord(...toRead(params, caller, services), textOf(params.id)),
  },
  'data.insert': { run: insert },
  'data.update': { run: update },
  'data.delete': { run: remove },
  'data.collections': { asks: 'data', run: (_params, { scopeId }, { dao }) => dao.listCollections(scopeId) },
  'widgets.instances': { asks: 'data', run: listImportedInstances },
};

/** For the assistant. Answers how many were stored. */
export function addRecordsFromAI(
  instanceId: string,
  collection: string,
  records: readonly unknown[],
  { dao, events }: CallServices,
): number {
  orNotFound(dao.getInstance(instanceId), NO_INSTANCE);
  readCollection(collection);
  // Entries that are not records are dropped and those beyond 1000 cut off without an error,
  // unlike in insert; the returned count tells how many were stored.
  const items = records.filter(isRecord).slice(0, MAX_INSERT);
  if (items.length === 0) throw new WidgetError('INVALID_PARAMS', '没有要写入的记录');
  dao.insertRecords(instanceId, collection, items);
  events.dataChanged(instanceId, collection);
  return items.length;
}

function insert(params: Params, caller: RuntimeContext, { dao, events }: CallServices): WidgetRecord[] {
  const target = toWrite(params, caller);
  // Anything but an array counts as no items, and then nothing is written or announced.
  const items: readonly unknown[] = Array.isArray(params.items) ? params.items : [];
  if (items.length > MAX_INSERT) throw new WidgetError('TOO_MANY', `单次最多插入 ${MAX_INSERT} 条记录`);
  if (items.length === 0) return [];
  // A bare value is wrapped, so 5 becomes { value: 5 }. The items go to the DAO in a single call,
  // since they must be stored whole or not at all.
  const records = dao.insertRecords(
    ...target,
    items.map((value) => (isRecord(value) ? value : { value })),
  );
  events.dataChanged(...target);
  return records;
}

function update(params: Params, caller: RuntimeContext, { dao, events }: CallServices): WidgetRecord {
  const target = toWrite(params, caller);
  const id = textOf(params.id);
  const patch = fieldsOf(params.patch);
  const changed = dao.updateRecord(...target, id, patch, { replace: Boolean(params.replace) });
  // Throws for an unknown id before the event below is sent.
  const record = orNotFound(changed, `记录 ${id} 不存在`);
  events.dataChanged(...target);
  return record;
}

function remove(params: Params, caller: RuntimeContext, { dao, events }: CallServices): boolean {
  const target = toWrite(params, caller);
  const isRemoved = dao.deleteRecord(...target, textOf(params.id));
  if (isRemoved) events.dataChanged(...target);
  return isRemoved;
}

function listImportedInstances(params: Params, { manifest }: RuntimeContext, { dao }: CallServices) {
  const widgetId = textOf(params.widgetId);
  // The dot marks the end of the id; without it, the first characters of an id would match too.
  if (!manifest.imports.some((entry) => entry.startsWith(`${widgetId}.`))) {
    throw new WidgetError('PERMISSION_DENIED', `组件清单的 imports 中没有引用 ${widgetId}`);
  }
  const widget = dao.getWidget(widgetId);
  // The manifest may still import from a widget that is gone, which gives an empty list instead of
  // an error.
  return widget
    ? dao.listInstances(widgetId).map(({ id, name }) => ({ id, name, widgetName: widget.name }))
    : [];
}

type Target = readonly [instanceId: string, collection: string];

/** Another instance, also of the same widget, is read only where the manifest imports that collection. */
function toRead(params: Params, { scopeId, manifest }: RuntimeContext, { dao }: CallServices): Target {
  const collection = readCollection(params.collection);
  const instanceId = textOf(params.instance) || scopeId;
  // A caller's own data needs no import. A draft also returns here, before the lookup of an
  // instance that it does not have.
  if (instanceId === scopeId) return [scopeId, collection];

  const { widgetId } = orNotFound(dao.getInstance(instanceId), `被引用的实例 ${instanceId} 不存在`);
  const imported = `${widgetId}.${collection}`;
  // Compares the complete entry, so importing one collection opens no other of the same widget.
  if (!manifest.imports.includes(imported)) {
    throw new WidgetError('PERMISSION_DENIED', `组件清单未在 imports 中声明 ${imported}`);
  }
  return [instanceId, collection];
}

function toWrite(params: Params, { scopeId }: RuntimeContext): Target {
  const collection = readCollection(params.collection);
  // Naming one's own instance is allowed; any other is refused, even when its collection is
  // imported for reading.
  if ((textOf(params.instance) || scopeId) !== scopeId) {
    throw new WidgetError('PERMISSION_DENIED', '不能修改其他实例的数据');
  }
  return [scopeId, collection];
}

export function readCollection(name: unknown): string {
  // At most 64 characters, starting with a letter or underscore: rows passes, 1st does not.
  if (typeof name === 'string' && /^[A-Za-z_][\w-]{0,63}$/.test(name)) return name;
  throw new WidgetError('INVALID_COLLECTION', `集合名不合法：${textOf(name)}`);
}
