/*
 * Passes a plugin's notification to appear, together with the plugin's id. A type outside the
 * three listed ones, or none, becomes 'info', so 'fatal' is shown as 'info'.
 */
import { appear } from './appear';
import type { Scope } from './types';
import { givenText, oneOf } from './values';

export const notifications: Scope = {
  unknownAction: '未知的通知 RPC 动作',
  actions: {
    show: {
      permission: 'notifications:show',
      run: ({ title, body, type }, caller) =>
        appear(caller, 'plugin:notification', {
          pluginId: caller.plugin.id,
          payload: {
            title: givenText(title),
            body: givenText(body),
            type: oneOf(type, ['success', 'warning', 'error']) ?? 'info',
          },
        }),
    },
  },
};
