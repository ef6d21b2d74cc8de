/*
 * Creates the plugin manager and later starts it, followed by what depends on it. `wirePlugins`
 * must come first, and needs the shortcut service in the table.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { requireService } from '../../ipc/failures';
import { PluginManager } from '../../services/plugins/PluginManager';
import type { Core } from '../Core';
import { startIngress } from './clipper';
import { updateStoreWidgets } from './widgets';

/** Plugins must not hold up the first window. */
const START_DELAY_MS = 500;

export function wirePlugins({ services, shell }: Core): void {
  const shortcuts = requireService(services.shortcutService);
  const manager = new PluginManager({ shell, services, shortcuts });
  manager.on('store-event', (event) => {
    if (event.type === 'ready') console.log(`插件已就绪: ${event.plugin.manifest.name}`);
  });
  // Each needs the other: the manager takes the shortcuts when it is made, so they can only learn
  // of it afterwards.
  shortcuts.setPluginManager(manager);
  services.pluginManager = manager;
}

/** The ingress server follows them: what it takes in is handled by a plugin. */
export async function startPlugins(core: Core): Promise<void> {
  const { services, shell } = core;
  await wait(START_DELAY_MS);
  if (shell.program.isQuiting) return;
  try {
    console.log('[Main] 开始异步初始化插件...');
    await services.pluginManager?.initialize();
    console.log('[Main] 插件初始化完成');
    // Quitting can begin during each wait, so it is asked again before each step. When
    // `initialize` rejects, neither step runs.
    if (!shell.program.isQuiting) await startIngress(core);
    if (!shell.program.isQuiting) await updateStoreWidgets(core);
  } catch (error) {
    console.error('[Main] 插件初始化失败:', error);
  }
}
