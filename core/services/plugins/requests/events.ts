/*
 * Keeps a plugin's event subscriptions in the listeners of its session, so they end with it.
 */
import type { Scope } from './types';
import { requiredText, textOf } from './values';

const INCOMPLETE = '缺少 eventType 或 listenerId';

/** Subscriptions are only recorded: the program sends plugins no events. */
export const events: Scope = {
  permission: 'events:subscribe',
  unknownAction: '未知的事件 RPC 动作',
  actions: {
    subscribe: {
      run: ({ eventType, listenerId }, { listeners }) => {
        // Both values are checked before the map changes. Subscribing again with the same
        // `listenerId` replaces its event type. Unsubscribing an unknown id succeeds as well.
        listeners.set(requiredText(listenerId, INCOMPLETE), requiredText(eventType, INCOMPLETE));
        return { success: true, listenerId };
      },
    },
    unsubscribe: {
      run: ({ listenerId }, { listeners }) => {
        listeners.delete(textOf(listenerId));
        return { success: true };
      },
    },
  },
};
