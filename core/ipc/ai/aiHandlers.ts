import type { ServiceTable } from '../../services/serviceTable';
import { getShell } from '../../shell';
import { createTryCatchHandler } from '../helpers';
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
  channels.handle(
    'ai:get-config',
    createTryCatchHandler(services, 'aiService', 'getConfig', '获取AI配置失败'),
  );
  channels.handle(
    'ai:save-config',
    createTryCatchHandler(services, 'aiService', 'saveConfig', '保存AI配置失败'),
  );
  channels.handle(
    'ai:test-connection',
    createTryCatchHandler(services, 'aiService', 'testConnection', '测试AI连接失败'),
  );
  channels.handle(
    'ai:test-web-search',
    createTryCatchHandler(services, 'webSearchService', 'testConnection', '测试联网搜索失败'),
  );
  channels.handle(
    'ai:get-providers',
    createTryCatchHandler(services, 'aiService', 'getProviders', '获取AI提供商列表失败'),
  );
}
