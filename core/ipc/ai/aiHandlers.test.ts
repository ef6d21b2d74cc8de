import { afterEach, expect, it } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { failure } from '../../../common/testAnswers';
import type { AutomationTask } from '../../../common/types/ai/automation';
import type { ServiceTable } from '../../services/serviceTable';
import { createStandIn } from '../../services/testStandIn';
import { useTestPages } from '../testPages';
import { registerAIHandlers } from './aiHandlers';
import { IDLE_CHAT, IDLE_SEARCH, IDLE_SERVICE } from './testAssistant';

const services: ServiceTable = {};
const { ask } = useTestPages(() => registerAIHandlers(services));
afterEach(() => {
  // The registration holds this very object, so its members are removed in place; a new object
  // would not reach the handlers.
  for (const name of Object.keys(services)) Reflect.deleteProperty(services, name);
});

it.each<[RequestChannel, string]>([
  ['ai:compose-canvas', 'AI助手服务尚未初始化，请稍后重试'],
  ['ai:auto-annotate', 'AI助手服务尚未初始化，请稍后重试'],
  ['ai:execute-pending-action', 'AI助手服务尚未初始化，请稍后重试'],
  ['ai:consume-pending-action', 'AI助手服务尚未初始化，请稍后重试'],
  ['ai:session-send', 'AI助手服务尚未初始化，请稍后重试'],
  ['ai:session-cancel', 'AI助手服务尚未初始化，请稍后重试'],
  ['ai:session-retry', 'AI助手服务尚未初始化，请稍后重试'],
  ['ai:session-active-streams', 'AI助手服务尚未初始化，请稍后重试'],
  ['ai:session-action-begin', 'AI助手服务尚未初始化，请稍后重试'],
  ['ai:session-action-finish', 'AI助手服务尚未初始化，请稍后重试'],
  ['ai:session-action-dismiss', 'AI助手服务尚未初始化，请稍后重试'],
  ['ai:session-action-restore', 'AI助手服务尚未初始化，请稍后重试'],
  ['ai:session-memory-reverted', 'AI助手服务尚未初始化，请稍后重试'],
  ['ai:automations-list', '定时任务服务尚未就绪'],
  ['ai:automations-remove', '定时任务服务尚未就绪'],
  ['ai:chat', '服务尚未初始化，请稍后重试'],
  ['ai:get-config', '服务尚未初始化，请稍后重试'],
])('%s answers a failure until the assistant is there', async (channel, error) => {
  // The requests carry no arguments, so a handler that used them before looking for its service
  // could answer with a different error.
  expect(await ask(channel)).toEqual(failure(error));
});

it('answers what the settings and the suggestions say', async () => {
  services.aiService = createStandIn({
    ...IDLE_SERVICE,
    // The model's name comes back in the message, which shows that the page's config reached the
    // service.
    saveConfig: async ({ model }) => ({ success: true, message: `配置已保存 ${model}` }),
  });
  services.aiChatService = createStandIn({
    ...IDLE_CHAT,
    autoAnnotate: async ({ title }) => ({ success: true, data: { title: `${title}！`, tags: [] } }),
  });
  expect(await ask('ai:save-config', { model: 'm' })).toEqual({ success: true, message: '配置已保存 m' });
  expect(await ask('ai:auto-annotate', { title: '茶' })).toEqual({
    success: true,
    data: { title: '茶！', tags: [] },
  });
});

it.each<[RequestChannel, string]>([
  ['ai:get-config', '获取AI配置失败:'],
  ['ai:save-config', '保存AI配置失败:'],
  ['ai:test-connection', '测试AI连接失败:'],
  ['ai:test-web-search', '测试联网搜索失败:'],
  ['ai:get-providers', '获取AI提供商列表失败:'],
])('%s answers and logs what is thrown', async (channel, log) => {
  // Both are needed: the web search test goes to webSearchService, the other four channels to
  // aiService.
  services.aiService = createStandIn(IDLE_SERVICE);
  services.webSearchService = createStandIn(IDLE_SEARCH);
  expect(await ask(channel)).toEqual(failure('模型没有响应'));
  // The handlers name only the action, such as 获取AI配置; the log adds 失败: to it.
  expect(console.error).toHaveBeenCalledWith(log, expect.any(Error));
});

it('lists and removes what the assistant does by itself', async () => {
  const task: AutomationTask = {
    id: '7',
    title: '早报',
    prompt: '总结今天的待办',
    repeat: 'daily',
    nextRunAt: 1,
    dayOfMonth: 1,
    createdAt: 0,
    lastRunAt: null,
    lastStatus: null,
  };
  services.automationScheduler = createStandIn({ list: () => [task], remove: (id) => id === task.id });
  expect(await ask('ai:automations-list')).toEqual({ success: true, data: [task] });
  expect(await ask('ai:automations-remove', 7)).toEqual({ success: true });
  // Here remove answers false, which the page must see as a failure.
  expect(await ask('ai:automations-remove', '8')).toEqual(failure('没有找到这个定时任务'));
});
