/*
 * Reads and writes a plugin's stored items, kept apart from those of others by its id.
 * PluginStorage is built anew for each request, so it can't carry state from one to the next.
 */
import { PluginStorage } from '../PluginStorage';
import type { Action, Caller, Fields, Scope } from './types';

/**
 * Keys go through String, so 1 and '1' name the same item.
 */
export const storage: Scope = {
  unknownAction: '未知的存储动作',
  actions: {
    getItem: { permission: 'storage:read', run: ({ key }, caller) => storageOf(caller).getItem(String(key)) },
    setItem: writing((items, { key, value }) => items.setItem(String(key), value)),
    removeItem: writing((items, { key }) => items.removeItem(String(key))),
    clear: writing((items) => items.clear()),
  },
};

/**
 * Gives the writing actions one permission and one answer, true, which is reached only if the
 * change doesn't throw.
 */
function writing(change: (items: PluginStorage, payload: Fields) => void): Action {
  return {
    permission: 'storage:write',
    run: (payload, caller) => {
      change(storageOf(caller), payload);
      return true;
    },
  };
}

function storageOf({ plugin, storageDAO, folders }: Caller): PluginStorage {
  return new PluginStorage(plugin.id, storageDAO, folders.storageFile(plugin.id));
}
