/*
 * Turns the index of widgets and instances from plain JSON into two maps by id and back, puts the
 * changes of a run into a newer index, and keeps a copy in a local file. An index from outside and
 * the cached file both pass the same validation in readIndex. A cache that can't be used counts as
 * empty, whereas readIndex and rebase throw and leave the decision to their caller.
 */
import { existsSync, readFileSync } from 'node:fs';
import { isDeepStrictEqual } from 'node:util';
import { writeFileAtomicSync } from '../../../utils/files/atomicFile';
import { validateWidgetManifest } from '../payloadValidation';
import type { RecordMark } from '../RecordMark';
import type { WidgetIndexEntry } from './entries';

export const MANIFEST_VERSION = 2;

export const KINDS = ['widgets', 'instances'] as const;
export type Kind = (typeof KINDS)[number];

export type WidgetIndex = Readonly<Record<Kind, Map<string, WidgetIndexEntry>>>;

export function emptyIndex(): WidgetIndex {
  return { widgets: new Map(), instances: new Map() };
}

/** Fails for what is no index. */
export function readIndex(value: unknown): WidgetIndex {
  const { widgets, instances } = validateWidgetManifest(value);
  return { widgets: new Map(Object.entries(widgets)), instances: new Map(Object.entries(instances)) };
}

export function toPlainIndex({ widgets, instances }: WidgetIndex) {
  return { widgets: Object.fromEntries(widgets), instances: Object.fromEntries(instances) };
}

/** Puts what this run has changed into the index as it is now, so that what others have published meanwhile stays. */
export function rebase(changed: WidgetIndex, base: WidgetIndex, latest: WidgetIndex): WidgetIndex {
  const rebased = { widgets: new Map(latest.widgets), instances: new Map(latest.instances) };
  for (const kind of KINDS) {
    for (const [id, entry] of changed[kind]) {
      const before = base[kind].get(id);
      // An entry equal to its base is no change of this run, so whatever the latest index says of
      // it stands, even if it is gone there.
      if (isDeepStrictEqual(entry, before)) continue;
      const theirs = latest[kind].get(id);
      // With hash a in the base and b here, a latest a gives way to b, but a latest c throws,
      // since setting b would drop it. An id that the latest index lacks is simply put in.
      if (theirs && !isDeepStrictEqual(theirs, before) && !isDeepStrictEqual(theirs, entry)) {
        throw new Error(`组件索引在同步期间变化：${id}，等待重新合并`);
      }
      rebased[kind].set(id, entry);
    }
  }
  return rebased;
}

export function loadCache(file: string, mark: RecordMark, log: (...parts: unknown[]) => void): WidgetIndex {
  try {
    if (!existsSync(file)) return emptyIndex();
    // saveCache writes no version, so it is supplied here, after the spread, where it would also
    // override one in the file.
    const index = readIndex({ ...JSON.parse(readFileSync(file, 'utf8')), version: MANIFEST_VERSION });
    return mark.fits(toPlainIndex(index)) ? index : emptyIndex();
  } catch (error) {
    log('[WidgetSync] 读取本地缓存失败，按首次同步处理', error);
    return emptyIndex();
  }
}

export function saveCache(file: string, mark: RecordMark, index: WidgetIndex): void {
  mark.renew(toPlainIndex(index));
  writeFileAtomicSync(file, JSON.stringify(toPlainIndex(index), null, 2));
}
