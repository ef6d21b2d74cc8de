/*
 * Lists AI providers with their models and whether each needs a key or an address, and completes
 * the address of a custom endpoint. The custom entry has no models of its own and is the one that
 * requires an address.
 */
import type { AiProvider } from '../../../common/types/ai/ai';

export const DEFAULT_MODEL = 'gpt-5.6-terra';

export const PROVIDERS: readonly AiProvider[] = [
  {
    id: 'openai',
    name: 'OpenAI',
    description: 'ChatGPT, GPT-4等模型',
    models: [DEFAULT_MODEL, 'gpt-5.6-luna', 'gpt-5.6-sol'],
    requiresApiKey: true,
    requiresApiUrl: false,
  },
  {
    id: 'deepseek',
    name: 'DeepSeek',
    description: '深度求索AI模型',
    models: ['deepseek-flash', 'deepseek-v4-pro'],
    requiresApiKey: true,
    requiresApiUrl: false,
  },
  {
    id: 'qwen',
    name: '通义千问',
    description: '阿里云通义千问系列模型',
    models: ['qwen-turbo', 'qwen-plus', 'qwen-max'],
    requiresApiKey: true,
    requiresApiUrl: false,
  },
  {
    id: 'anthropic',
    name: 'Anthropic',
    description: 'Claude 系列模型',
    models: ['claude-sonnet-5-5', 'claude-opus-5-5', 'claude-haiku-5-5'],
    requiresApiKey: true,
    requiresApiUrl: false,
  },
  {
    id: 'custom',
    name: '自定义',
    description: '兼容 OpenAI 或 Anthropic 接口格式的服务（中转站、本地模型等）',
    models: [],
    requiresApiKey: true,
    requiresApiUrl: true,
  },
];

/** The complete chat-completions address of a custom endpoint, however much of it the user has typed. */
export function normalizeApiUrl(apiUrl: string): string {
  if (!apiUrl) return apiUrl;
  const address = apiUrl.replace(/\/+$/, '');
  // A version at the end means the path is still missing, even if /chat occurs earlier. So /v1/
  // loses its slash and becomes /v1/chat/completions, while an address that already ends in
  // /v1/chat/completions stays as it is.
  const isComplete = !/\/v\d+$/.test(address) && /\/(chat|completions)/.test(address);
  return isComplete ? address : `${address}/chat/completions`;
}
