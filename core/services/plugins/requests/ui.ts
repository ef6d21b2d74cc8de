/*
 * Answers a plugin's requests to open a note or a window: each action checks its payload and then
 * hands a message with the plugin's id to `appear`.
 */
import { realPathInside } from '../../../utils/files/realPathInside';
import { appear } from './appear';
import type { Scope } from './types';
import { numberOf, required, requiredText, textOf } from './values';

export const ui: Scope = {
  unknownAction: '未知的 UI RPC 动作',
  actions: {
    openNote: {
      permission: 'ui:open-note',
      run: (payload, caller) => {
        // 0 and an empty text are refused like a missing id, because `required` tests for truth.
        const given = required(payload.noteId, '缺少 noteId');
        const noteId = typeof given === 'number' ? given : textOf(given);
        return appear(caller, 'plugin:ui-open-note', { pluginId: caller.plugin.id, noteId });
      },
    },
    openWindow: {
      permission: 'ui:open-window',
      run: async (payload, caller) => {
        const { plugin } = caller;
        const url = requiredText(payload.url, '缺少 url 参数');
        // "/panel.html" is looked up as "panel.html" inside the plugin's folder, while the message
        // keeps the url as given.
        if (!(await realPathInside(plugin.folder, url.replace(/^\//, ''))))
          throw new Error(`插件文件不存在: ${url}`);
        return appear(caller, 'plugin:ui-open-window', {
          pluginId: plugin.id,
          url,
          title: textOf(payload.title) || '插件窗口',
          width: numberOf(payload.width) || 800,
          height: numberOf(payload.height) || 600,
          resizable: payload.resizable !== false,
          closable: payload.closable !== false,
        });
      },
    },
  },
};
