import { isRecord } from '../../../../../common/isRecord';
import type { CallParams } from '../../../../../common/widgetFrame/messages';
import { call } from './calls';
import { env } from './env';
import { type Listener, on } from './events';

/** The records of one collection: the widget's own, or those of the instance that is named. */
export function openCollection(name: unknown, instance?: string) {
  const base = instance === undefined ? { collection: name } : { collection: name, instance };
  const ask = (method: string, fields?: CallParams) => call(method, { ...base, ...fields });
  return {
    query: (options?: CallParams) => ask('data.query', options),
    get: (id: unknown) => ask('data.get', { id }),
    async insert(fields: unknown) {
      if (Array.isArray(fields)) return ask('data.insert', { items: fields });
      const records = await ask('data.insert', { items: [fields] });
      return Array.isArray(records) ? records[0] : records;
    },
    update: (id: unknown, patch: unknown) => ask('data.update', { id, patch }),
    replace: (id: unknown, fields: unknown) => ask('data.update', { id, patch: fields, replace: true }),
    remove: (id: unknown) => ask('data.delete', { id }),
    subscribe(listener: Listener) {
      const watched = instance ?? env.instanceId;
      return on('data-changed', (change) => {
        if (!isRecord(change) || change.instanceId !== watched) return;
        if (change.collection === name || change.collection === '*') listener(change);
      });
    },
  };
}
