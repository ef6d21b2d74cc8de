import { type Theme, useTheme } from '@mui/material/styles';
import { useEffect, useRef } from 'react';
import { executePluginCommand } from '../../api/plugins';
import { PLUGIN_ICONS } from '../../icons/pluginIconTable';
import { debugLogger } from '../../utils/debugLogger';
import { createWindowRuntime } from '../hooks/windowRuntime';
import { React, ReactDOM } from '../host/libraries';
import { findStyleCache, frameStyleGlobals } from './frameStyles';
import { injectUIBridge } from './injectUIBridge';
import { asPluginFrame, type PluginFrame } from './pluginFrame';
import type { PluginWindow } from './usePluginWindow';

const RETRY_DELAYS_MS = [50, 200];

/** What an `iframe` needs so that the plugin's page is equipped once it has loaded, and again with every new theme. */
export function useEquippedFrame(shown: PluginWindow) {
  const ref = useRef<HTMLIFrameElement>(null);
  const theme = useTheme();

  useEffect(() => {
    let isDone = false;
    const attempt = () => {
      if (!isDone) isDone = tryToEquip(ref.current, shown, theme, '[UI Bridge] 注入失败:');
    };
    attempt();
    const retries = RETRY_DELAYS_MS.map((delay) => setTimeout(attempt, delay));
    return () => {
      for (const retry of retries) clearTimeout(retry);
    };
  }, [shown, theme]);

  return { ref, onLoad: () => tryToEquip(ref.current, shown, theme, '[Plugin Window] ❌ 依赖注入失败:') };
}

/** The theme that each document has been given, so that a load and a retry don't both announce it. */
const equipped = new WeakMap<Document, Theme>();

function tryToEquip(
  element: HTMLIFrameElement | null,
  shown: PluginWindow,
  theme: Theme,
  failure: string,
): boolean {
  try {
    const frame = asPluginFrame(element?.contentWindow);
    // A frame begins with an empty document, and the plugin's scripts must have run to hear that it is ready.
    if (!frame || frame.document.URL === 'about:blank' || !hasRunItsScripts(frame)) return false;
    if (!frame.document.head) {
      console.error('[UI Bridge] iframe document not ready');
      return false;
    }
    if (equipped.get(frame.document) !== theme) equip(frame, shown, theme);
    equipped.set(frame.document, theme);
    return true;
  } catch (error) {
    console.error(failure, error);
    return false;
  }
}

/** Modules and deferred scripts are still to come while a document is "interactive". */
function hasRunItsScripts({ document }: PluginFrame): boolean {
  return document.readyState === 'complete';
}

function equip(frame: PluginFrame, { pluginId, manifest, title, kit }: PluginWindow, theme: Theme): void {
  const globals = {
    React,
    ReactDOM,
    ...kit,
    Icons: PLUGIN_ICONS,
    appTheme: theme,
    ...frameStyleGlobals(findStyleCache(frame.document)),
    runtime: frame.runtime ?? createWindowRuntime(pluginId),
  };
  // First, because the bridge ends by telling the plugin that everything is there.
  Object.assign(frame, globals);
  injectUIBridge(frame, theme, { pluginId, pluginManifest: manifest, commandExecutor: executePluginCommand });
  debugLogger.log('[UI Bridge] 已注入插件窗口:', title, Object.keys(globals));
}
