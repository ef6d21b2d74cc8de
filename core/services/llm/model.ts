/*
 * Turns the user's settings into the description of a model and the options of a request. Provider
 * and format are settled first, the address follows from them, and the address in turn decides the
 * name of the token limit field. Missing or unusable values are replaced by defaults or left out
 * instead of raising an error.
 */
import type { AiConfig, AiProviderId } from '../../../common/types/ai/ai';
import { MAX_SILENCE_MS } from './IdleWatch';
import type { ModelDescription, RequestOptions } from './types';

const BASE_URLS = {
  openai: 'https://api.openai.com/v1',
  deepseek: 'https://api.deepseek.com/v1',
  qwen: 'https://dashscope.aliyuncs.com/compatible-mode/v1',
  anthropic: 'https://api.anthropic.com',
} as const;

/**
 * Goes out as `max_tokens` when a request sets no limit of its own, because the messages format
 * demands one.
 */
const ANTHROPIC_DEFAULT_MAX_TOKENS = 32_000;
const DEFAULT_TIMEOUT_MS = 120_000;

/** The settings may be unsaved and incomplete. */
type Settings = Partial<AiConfig>;

interface AddressReader {
  normalizeApiUrl(apiUrl: string): string;
}

export function buildModel(
  config: Settings,
  aiService?: AddressReader,
  { vision = false }: { readonly vision?: boolean } = {},
): ModelDescription {
  const provider = readProviderId(config.provider);
  const isAnthropic = usesAnthropicFormat(config);
  const baseUrl = resolveBaseUrl(config, aiService);
  return {
    id: config.model ?? '',
    name: config.model ?? '',
    api: isAnthropic ? 'anthropic-messages' : 'openai-completions',
    provider,
    baseUrl,
    input: vision ? ['text', 'image'] : ['text'],
    maxTokens: isAnthropic ? ANTHROPIC_DEFAULT_MAX_TOKENS : 0,
    // The format's vendor has renamed the field; those who copy the format know the old name.
    maxTokensField: baseUrl === BASE_URLS.openai ? 'max_completion_tokens' : 'max_tokens',
    ...(provider === 'qwen' && { headers: { 'X-DashScope-SSE': 'enable' } }),
  };
}

/** Whatever is not one of the known providers is reached as a custom one. */
export function readProviderId(id: unknown): AiProviderId {
  return id === 'openai' || id === 'deepseek' || id === 'qwen' || id === 'anthropic' ? id : 'custom';
}

/**
 * The typed format counts for a custom provider only; the named ones have a fixed format.
 */
export function usesAnthropicFormat(config: Settings): boolean {
  const provider = readProviderId(config.provider);
  return provider === 'anthropic' || (provider === 'custom' && config.apiFormat === 'anthropic');
}

/** The address without the part that the client appends itself. */
export function resolveBaseUrl(config: Settings, aiService?: AddressReader): string {
  const provider = readProviderId(config.provider);
  if (provider !== 'custom') return BASE_URLS[provider];

  const typed = config.apiUrl ?? '';
  // Without a reader the address is used as it was typed.
  const complete = aiService?.normalizeApiUrl(typed) ?? typed;
  // The slashes have to go first, or the pattern would miss its end: `/v1/chat/completions/`
  // becomes `/v1`.
  const base = complete.replace(/\/+$/, '').replace(/\/chat\/completions$/, '');
  // Again the order matters: `/v1/messages` must lose `/messages` before `/v1` stands at the end.
  return usesAnthropicFormat(config) ? base.replace(/\/messages$/, '').replace(/\/v1$/, '') : base;
}

export function buildRequestOptions(
  config: Settings,
  { temperature, maxTokens, timeoutMs, signal }: Partial<Omit<RequestOptions, 'apiKey' | 'toolChoice'>> = {},
): RequestOptions {
  // The caller's temperature comes before the one in the settings, and `find` skips whichever is
  // no finite number. A 0 is found and kept.
  const wanted =
    config.temperatureEnabled === true ? [temperature, config.temperature].find(isNumber) : undefined;
  // The spreads leave out a key altogether when there is no value for it. A token limit below 1 is
  // dropped, and a timeout is capped at `MAX_SILENCE_MS`.
  return {
    apiKey: config.apiKey ?? '',
    ...(wanted !== undefined && { temperature: Math.min(2, Math.max(0, wanted)) }),
    ...(isNumber(maxTokens) && maxTokens >= 1 && { maxTokens: Math.floor(maxTokens) }),
    timeoutMs:
      isNumber(timeoutMs) && timeoutMs > 0 ? Math.min(timeoutMs, MAX_SILENCE_MS) : DEFAULT_TIMEOUT_MS,
    ...(signal && { signal }),
  };
}

/**
 * Rejects NaN, the infinities and numbers written as strings, since `Number.isFinite` converts
 * nothing.
 */
function isNumber(value: unknown): value is number {
  return Number.isFinite(value);
}
