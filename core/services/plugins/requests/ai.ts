/*
 * Lets plugins chat with the configured AI service and ask whether it is ready. Messages are
 * rebuilt field by field from untyped input before they reach the service, so other fields a
 * plugin adds are left behind. The permission and the service check sit on the scope and therefore
 * hold for both actions.
 */
import { fieldsOf } from '../../../../common/isRecord';
import type { ChatMessage } from '../../../../common/types/ai/ai';
import { itemsOf } from '../../../utils/givenValues';
import type { Caller, Fields, Scope } from './types';
import { numberOf, oneOf, required, textOf, unwrapServiceResponse } from './values';

const aiServiceOf = ({ services }: Caller) => required(services.aiService, 'AI 服务不可用或未配置');

export const ai: Scope = {
  permission: 'ai:inference',
  checkService: aiServiceOf,
  unknownAction: '未知的 AI RPC 动作',
  actions: {
    chat: {
      run: ({ messages, options }, caller) => {
        // Nothing else is passed on: the user's limit of tokens holds for plugins too.
        const { temperature, maxTokens } = fieldsOf(options);
        const chosen = { temperature: numberOf(temperature), maxTokens: numberOf(maxTokens) };
        return aiServiceOf(caller).chat(itemsOf(messages).map(readMessage), chosen);
      },
    },
    isAvailable: {
      run: async (_payload, caller) => {
        // Only whether a key is set goes back to the plugin, never the key itself.
        const config = unwrapServiceResponse(await aiServiceOf(caller).getConfig(), '获取 AI 配置失败');
        return {
          available: Boolean(config?.enabled && config.apiKey),
          provider: config?.provider || 'unknown',
          model: config?.model || 'unknown',
        };
      },
    },
  },
};

/**
 * Any role but `system` and `assistant` becomes `user`. Content may be a plain text or a list of
 * parts.
 */
function readMessage({ role, content }: Fields): ChatMessage {
  return {
    role: oneOf(role, ['system', 'assistant']) ?? 'user',
    content: Array.isArray(content) ? itemsOf(content).map(readPart) : textOf(content),
  };
}

/**
 * A part of an unknown type is treated as text, so the result has one of two shapes.
 */
function readPart({ type, text, image_url }: Fields) {
  return type === 'image_url'
    ? ({ type, image_url: { url: textOf(fieldsOf(image_url).url) } } as const)
    : ({ type: 'text', text: textOf(text) } as const);
}
