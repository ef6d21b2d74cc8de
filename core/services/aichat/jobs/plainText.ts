import type { ChatMessage, ChatOptions } from '../../../../common/types/ai/ai';
import type { AIService } from '../../aiService/AIService';
import { type GeneratedText, generateText } from '../../llm/generateText';
import { buildModel, buildRequestOptions } from '../../llm/model';
import { outputLimit, readUsableConfig } from '../usableConfig';

export interface PlainTextOptions extends Omit<ChatOptions, 'requestId' | 'autoContinue'> {
  readonly abortSignal?: AbortSignal;
  readonly onToken?: (text: string) => void;
  /** Ask for the rest of a reply that was cut off by its length. */
  readonly autoContinue?: boolean;
}

/** One text without tools, for the assistant's own needs. It does not count against the user's requests. Throws. */
export async function generatePlainText(
  aiService: AIService,
  messages: readonly ChatMessage[],
  options: PlainTextOptions = {},
): Promise<GeneratedText> {
  const config = await readUsableConfig(aiService);
  const { temperature, timeoutMs, abortSignal: signal, onToken, autoContinue } = options;
  const maxTokens = outputLimit(config, options);
  return generateText({
    model: buildModel(config, aiService),
    messages,
    requestOptions: buildRequestOptions(config, { temperature, maxTokens, timeoutMs, signal }),
    onToken,
    autoContinue,
  });
}
