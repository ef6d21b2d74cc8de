/*
 * Registers the assistant's channels: those for its settings here, the rest through one function
 * for each area. All get the same services object, which may still be empty at that time. The
 * settings handlers look up their service at each request, so one that is added later is found
 * without registering again.
 */
import { attempt } from '../../services/attempt';
import type { ServiceTable } from '../../services/serviceTable';
import { getShell } from '../../shell';
import { requireService } from '../failures';
import { registerActions } from './actions';
import { registerAutomations } from './automations';
import { registerGeneration } from './generation';
import { registerSessions } from './sessions';

/** The assistant. Its engines take a while to start, so most of this may be asked for before they are there. */
export function registerAIHandlers(services: ServiceTable): void {
  registerConfig(services);
  registerGeneration(services);
  registerActions(services);
  registerAutomations(services);
  registerSessions(services);
}

function registerConfig(services: ServiceTable): void {
  const { channels } = getShell();
  // Called only within attempt, so a missing service is answered as a failure in the same way as a
  // call that goes wrong.
  const ai = () => requireService(services.aiService);
  const search = () => requireService(services.webSearchService);

  channels.handle('ai:get-config', () => attempt('获取AI配置', () => ai().getConfig()));
  channels.handle('ai:save-config', (_sender, config) =>
    attempt('保存AI配置', () => ai().saveConfig(config)),
  );
  channels.handle('ai:test-connection', (_sender, config) =>
    attempt('测试AI连接', () => ai().testConnection(config)),
  );
  channels.handle('ai:test-web-search', (_sender, config) =>
    attempt('测试联网搜索', () => search().testConnection(config)),
  );
  channels.handle('ai:get-providers', () => attempt('获取AI提供商列表', () => ai().getProviders()));
}
