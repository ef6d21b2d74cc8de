/*
 * Checks the styles that plugins send and passes them on as events. Each event carries the
 * plugin's id beside the styleId, so equal styleIds of two plugins can be told apart. An answer of
 * success means that the event was emitted, not that the style is in effect.
 */
import { fieldsOf } from '../../../../common/isRecord';
import type { Fields, Scope } from './types';
import { numberOf, requiredText } from './values';

const INCOMPLETE = 'styleId 和 css 是必需的';

/** The styles are kept by the main window, which applies them. */
export const theme: Scope = {
  permission: 'ui:theme',
  unknownAction: '未知的主题 RPC 动作',
  actions: {
    registerGlobalStyle: {
      run: (payload, { plugin, emit }) => {
        // A style registered without a priority gets 0.
        const { styleId, css, priority = 0 } = readStyle(payload);
        console.log(`[Theme] 注册样式: ${plugin.id}/${styleId}`, { length: css.length, priority });
        emit({ type: 'plugin:theme-register-style', pluginId: plugin.id, styleId, css, priority });
        return { success: true, styleId };
      },
    },
    unregisterGlobalStyle: {
      run: (payload, { plugin, emit }) => {
        const styleId = requiredText(payload.styleId, 'styleId 是必需的');
        emit({ type: 'plugin:theme-unregister-style', pluginId: plugin.id, styleId });
        return { success: true };
      },
    },
    updateGlobalStyle: {
      run: (payload, { plugin, emit }) => {
        // Here a missing priority is sent as null and not as 0, so that it can be told from a
        // priority that was really set to 0.
        const { styleId, css, priority = null } = readStyle(payload);
        emit({ type: 'plugin:theme-update-style', pluginId: plugin.id, styleId, css, priority });
        return { success: true, styleId };
      },
    },
  },
};

/**
 * Both texts are required for updates too, so a plugin can't change the priority without sending
 * the css again.
 */
function readStyle({ styleId, css, options }: Fields) {
  return {
    styleId: requiredText(styleId, INCOMPLETE),
    css: requiredText(css, INCOMPLETE),
    priority: numberOf(fieldsOf(options).priority),
  };
}
