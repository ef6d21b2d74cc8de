import { textOf } from '../../../utils/givenValues';
import type { RuntimeContext, WidgetCalls } from './types';

export const stateCalls: WidgetCalls = {
  'state.get': {
    asks: 'data',
    run: ({ key }, caller, { storage }) => storage.get(caller.widgetId, toStorageKey(key, caller)),
  },
  'state.set': {
    run: ({ key, value }, caller, { storage }) => {
      storage.set(caller.widgetId, toStorageKey(key, caller), value);
      return true;
    },
  },
};

/** An instance keeps one state in notes and another on the home page. */
function toStorageKey(key: unknown, { scopeId, placement }: RuntimeContext): string {
  return `state:${scopeId}:${placement}:${textOf(key)}`;
}
