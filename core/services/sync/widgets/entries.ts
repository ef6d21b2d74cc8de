import type { WidgetInstance, WidgetItem } from '../../../../common/types/widgets/widget';
import type { CheckedEntry } from '../payloadValidation';
import { calculateHash } from '../utils/hash';

/** What the index says of a widget or an instance. Fields that only other devices know are passed on. */
export type WidgetIndexEntry = CheckedEntry;

/** The three views of one widget or instance. */
export interface Sides {
  readonly id: string;
  readonly remote?: WidgetIndexEntry;
  readonly local?: WidgetIndexEntry;
  /** As this device last saw it on the server. */
  readonly cached?: WidgetIndexEntry;
}

type Compared = { readonly h: string; readonly t?: number } | undefined;

/** Where both sides have changed the later one wins, and at the same time the server. */
export function decide(remote: Compared, local: Compared, cached: Compared): 'download' | 'upload' | 'none' {
  if (!remote) return local ? 'upload' : 'none';
  if (!local) return 'download';
  if (remote.h === local.h) return 'none';
  if (cached?.h === local.h) return 'download';
  if (cached?.h === remote.h) return 'upload';
  return (remote.t ?? 0) >= (local.t ?? 0) ? 'download' : 'upload';
}

/** Whether each side has changed something since they last agreed, and neither has deleted it. */
export function haveBothChanged(sides: Sides): sides is Required<Sides> {
  const { remote, local, cached } = sides;
  if (!remote || !local || !cached || remote.d || local.d) return false;
  return remote.h !== local.h && remote.h !== cached.h && local.h !== cached.h;
}

export function widgetEntry(widget: WidgetItem): WidgetIndexEntry {
  const { name, code, pinned, isDeleted, source, storeId, deletedAt } = widget;
  const h = calculateHash([name, code, pinned, isDeleted, source, storeId]);
  const times = { t: widget.updatedAt, c: widget.createdAt };
  return { h, ...times, name, pinned, source, storeId, d: isDeleted ? 1 : 0, deletedAt };
}

export function instanceEntry(instance: WidgetInstance): WidgetIndexEntry {
  const { widgetId, name, isDeleted, deletedAt } = instance;
  const h = calculateHash([widgetId, name, isDeleted]);
  const times = { t: instance.updatedAt, c: instance.createdAt };
  return { h, ...times, widgetId, name, d: isDeleted ? 1 : 0, deletedAt };
}

/** Whether this is the code that the entry of a live widget speaks of. */
export function describesCode({ h, name, pinned, source, storeId }: WidgetIndexEntry, code: string): boolean {
  return h === calculateHash([name, code, pinned, false, source, storeId]);
}

export function toWidget(id: string, entry: WidgetIndexEntry, code: string): WidgetItem {
  const { source, storeId, pinned } = entry;
  return {
    ...readCommonFields(id, entry),
    code,
    source: source === 'import' || source === 'store' ? source : 'ai',
    storeId: typeof storeId === 'string' ? storeId : null,
    pinned: Boolean(pinned),
  };
}

export function toInstance(id: string, entry: WidgetIndexEntry): WidgetInstance {
  return { ...readCommonFields(id, entry), widgetId: String(entry.widgetId ?? '') };
}

function readCommonFields(id: string, { name, c, t, d, deletedAt }: WidgetIndexEntry) {
  return {
    id,
    name: String(name ?? ''),
    createdAt: typeof c === 'number' ? c : t,
    updatedAt: t,
    isDeleted: d === 1,
    deletedAt: typeof deletedAt === 'number' ? deletedAt : null,
  };
}
