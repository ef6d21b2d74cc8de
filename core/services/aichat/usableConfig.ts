import type { AiConfig } from '../../../common/types/ai/ai';
import { UNREADABLE_SECRET } from '../../utils/secrets/secureValue';
import type { AIService } from '../aiService/AIService';

export const AI_IS_OFF = 'AI功能未启用，请在设置中开启';

/** The settings, when a request can be made with them. Otherwise it throws with what the user has to do. */
export async function readUsableConfig(aiService: AIService, whenUnreadable?: string): Promise<AiConfig> {
  const answer = await aiService.getConfig();
  if (!answer.success) throw new Error(whenUnreadable ?? (answer.error || '获取AI配置失败'));
  if (!answer.data.enabled) throw new Error(AI_IS_OFF);
  if (!answer.data.apiKey) {
    throw new Error(answer.data.isKeyUnreadable ? UNREADABLE_SECRET : '请先在设置中配置API密钥');
  }
  return answer.data;
}

/** The request's own limit, else the user's. Without either the provider decides. */
export function outputLimit(
  config: AiConfig,
  { maxTokens = 0, bypassTokenLimit }: { readonly maxTokens?: number; readonly bypassTokenLimit?: boolean },
): number | undefined {
  if (maxTokens >= 1) return Math.floor(maxTokens);
  return config.limitMaxTokens && !bypassTokenLimit ? config.maxTokens : undefined;
}
