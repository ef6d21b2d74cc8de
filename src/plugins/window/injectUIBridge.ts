/*
 * Builds the two objects that a plugin's page talks to, puts them on its window, and then adds the
 * style sheet, the custom elements, the React bridge where asked for, and the theme's variables.
 * The objects come first and unguarded, so an error in building them reaches the caller, while
 * each later step logs its own failure. The ready event goes out last, so a listener finds
 * whatever the earlier steps could add.
 */
import type { Theme } from '@mui/material/styles';
import { isRecord } from '../../../common/isRecord';
import { debugLogger } from '../../utils/debugLogger';
import { injectReactBridge } from '../hooks/injectReactBridge';
import { registerKitElements } from '../kit/registerKitElements';
import { PLUGIN_UTILITY_CSS } from '../kit/utilityCss';
import { type CommandExecutor, createZezarPlugin, type PluginIdentity } from './createZezarPlugin';
import { createZezarUI } from './createZezarUI';
import type { PluginFrame } from './pluginFrame';

const PREFIX = '[Zezar UI Bridge]';
const SHEET_ID = 'Zezar-ui-styles';

/**
 * Equips a plugin's window and tells it so; it may be called again with another theme. The options are
 * `{ pluginManifest, pluginId, commandExecutor }`, or just the manifest.
 */
export function injectUIBridge(
  frame: PluginFrame | null | undefined,
  theme: Theme | null | undefined,
  options?: unknown,
) {
  if (!frame || !theme) {
    console.error('injectUIBridge: 缺少必需参数');
    return undefined;
  }
  const identity = readOptions(options);
  const { manifest, pluginId, executor } = identity;
  const ZezarUI = createZezarUI(frame, theme);
  Object.assign(frame, { ZezarUI, ZezarPlugin: createZezarPlugin(identity) });

  attempt('注入 CSS 类库失败:', () => {
    addUtilitySheet(frame.document);
    debugLogger.log(`${PREFIX} CSS 类库已注入`);
  });
  attempt('注册 Web Components 失败:', () => {
    registerKitElements(frame);
    debugLogger.log(`${PREFIX} Web Components 已注册`);
  });
  if (isRecord(manifest) && manifest.framework === 'react') {
    attempt('注入 React 桥接失败:', () => injectReactBridge(frame));
  }
  // Can be handed over without its object, because it works from the frame and theme it closed
  // over and not from `this`.
  attempt('应用 CSS 变量失败:', ZezarUI.applyCSSVariables);
  attempt('触发插件就绪事件失败:', () => {
    const detail = { pluginId, hasRuntime: executor !== null };
    // Made with the frame's own class, so that `instanceof CustomEvent` holds inside the plugin's
    // page.
    frame.dispatchEvent(new frame.CustomEvent('Zezar-plugin-ready', { detail }));
  });
  debugLogger.log(`${PREFIX} 已注入，版本:`, ZezarUI.version);
  return ZezarUI;
}

function readOptions(options: unknown): PluginIdentity {
  const { pluginManifest, pluginId, commandExecutor } = isRecord(options) ? options : {};
  // `{ framework: 'react' }` has none of the three keys, so it is itself the manifest; `{
  // pluginId: 5 }` gives the id '5' and an undefined manifest.
  if (!pluginManifest && !pluginId && !commandExecutor)
    return { manifest: options, pluginId: null, executor: null };
  return {
    manifest: pluginManifest,
    pluginId: pluginId ? String(pluginId) : null,
    executor: isExecutor(commandExecutor) ? commandExecutor : null,
  };
}

function isExecutor(value: unknown): value is CommandExecutor {
  return typeof value === 'function';
}

function addUtilitySheet(document: Document): void {
  // A new theme equips the same document again, and the sheet's text doesn't depend on the theme.
  if (document.getElementById(SHEET_ID)) return;
  document.head.append(
    Object.assign(document.createElement('style'), { id: SHEET_ID, textContent: PLUGIN_UTILITY_CSS }),
  );
}

/** A step that fails doesn't hold up the others. */
function attempt(failure: string, step: () => void): void {
  try {
    step();
  } catch (error) {
    console.error(`${PREFIX} ${failure}`, error);
  }
}
