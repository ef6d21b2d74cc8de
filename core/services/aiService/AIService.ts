/*
 * Reads and saves the assistant's configuration and sends single requests to the model, reporting
 * most failures as result objects instead of exceptions. A chat reads the stored configuration
 * afresh, checks the switch and the key, takes a place in the request window, and then builds the
 * model and its options for generateText. Its reply is passed on only if it has text and was not
 * cut off. The connection test goes to generateText directly with the settings it was handed.
 */
import { EventEmitter } from 'node:events';
import { errorMessage } from '../../../common/errorMessage';
import { isRecord } from '../../../common/isRecord';
import { trimTexts } from '../../../common/trimTexts';
import type {
  AiConfig,
  AiProvider,
  ChatCompletion,
  ChatMessage,
  ChatOptions,
} from '../../../common/types/ai/ai';
import type { Failure, ResultEnvelope } from '../../../common/types/result';
import { SettingDAO } from '../../dao/SettingDAO';
import { UNREADABLE_SECRET } from '../../utils/secrets/secureValue';
import { getInstance as getLogger, type Logger } from '../LoggerService';
import { describeEmptyReply } from '../llm/emptyReply';
import { isAbortError, normalizeModelError } from '../llm/errors';
import { type GeneratedText, generateText } from '../llm/generateText';
import { buildModel, buildRequestOptions } from '../llm/model';
import { DEFAULT_MODEL, normalizeApiUrl, PROVIDERS } from './providers';
import { RequestWindow } from './RequestWindow';
import { StoredConfig } from './StoredConfig';

/**
 * Ten tokens are enough here, since testConnection() accepts a reply that was cut off.
 */
const CONNECTION_TEST = { maxTokens: 10, timeoutMs: 15_000 } as const;

type OneShotOptions = ChatOptions & { readonly signal?: AbortSignal };

/** The connection to the language model: its settings, and single requests without tools. */
export class AIService extends EventEmitter<{ 'config-changed': [changes: Partial<AiConfig>] }> {
  private readonly stored: StoredConfig;
  /**
   * Held in memory for this instance: chat() and outside callers of _checkRateLimit() draw on the
   * same places.
   */
  private readonly requests = new RequestWindow();

  constructor(
    readonly settingDAO = new SettingDAO(),
    private readonly logger: Logger = getLogger(),
  ) {
    super();
    this.stored = new StoredConfig(settingDAO, logger);
  }

  /**
   * May run again: rows that exist keep their values.
   */
  async initialize(): Promise<ResultEnvelope> {
    return this.attempt('Failed to initialize', () => {
      this.stored.createMissing();
      this.logger.info('AI', 'Service initialized');
      return { success: true };
    });
  }

  /** For callers that must not wait between reading a record and saving it. Throws. */
  readConfig(): AiConfig {
    return this.stored.read();
  }

  async getConfig(): Promise<{ readonly success: true; readonly data: AiConfig } | Failure> {
    return this.attempt('Failed to get config', () => ({ success: true, data: this.readConfig() }));
  }

  async saveConfig(changes: Partial<AiConfig>): Promise<ResultEnvelope> {
    if (!isRecord(changes)) return failure('配置无效');
    return this.attempt('Failed to save config', () => {
      this.stored.write(changes);
      // Sent after the rows are written, so a listener that calls readConfig() gets the new
      // values.
      this.emit('config-changed', changes);
      return { success: true, message: '配置已保存' };
    });
  }

  /** The settings need not be saved, nor the assistant be on. */
  async testConnection(entered: Partial<AiConfig>): Promise<ResultEnvelope> {
    // A missing argument becomes an empty object and ends at the key check below.
    const config = trimTexts(entered ?? {});
    if (!config.apiKey) return failure('请先配置API密钥');
    if (config.provider === 'custom' && !config.apiUrl) return failure('请先配置自定义API地址');

    const provider = PROVIDERS.find(({ id }) => id === config.provider);
    try {
      // A trial takes no place in the request window, so it works even when the window is full.
      await generateText({
        model: buildModel({ ...config, model: config.model || provider?.models[0] || DEFAULT_MODEL }, this),
        messages: [{ role: 'user', content: 'Hello' }],
        requestOptions: buildRequestOptions(config, CONNECTION_TEST),
      });
      return { success: true, message: `${provider?.name ?? 'AI'}连接测试成功` };
    } catch (error) {
      return failure(normalizeModelError(error));
    }
  }

  getProviders(): { readonly success: true; readonly data: readonly AiProvider[] } {
    return { success: true, data: PROVIDERS };
  }

  normalizeApiUrl(apiUrl: string): string {
    return normalizeApiUrl(apiUrl);
  }

  /** Succeeds only with a whole text: callers store it or parse it. */
  async chat(
    messages: readonly ChatMessage[],
    options: OneShotOptions = {},
  ): Promise<{ readonly success: true; readonly data: ChatCompletion } | Failure> {
    // getConfig() turns a read error into a Failure, which can be returned as it is.
    const answer = await this.getConfig();
    if (!answer.success) return answer;
    if (!answer.data.enabled) return failure('AI功能未启用');
    if (!answer.data.apiKey) {
      // An unreadable key reads as empty too. The flag tells the two cases apart, so that the user
      // is not asked for a key that is still stored.
      return failure(answer.data.isKeyUnreadable ? UNREADABLE_SECRET : '请先配置API密钥');
    }

    try {
      // Stands after the checks, so a call refused for its settings uses up no place, and inside
      // the try, so a refusal becomes a Failure.
      this._checkRateLimit();
      const text = await this.generate(answer.data, messages, options);
      const fault = findFault(text);
      if (fault) return failure(fault);
      // findFault() has already turned away truncated replies, so 'stop' holds here.
      return { success: true, data: { content: text.content, usage: text.usage, finishReason: 'stop' } };
    } catch (error) {
      // Tested first, so that a stop by the user is not logged as an error.
      if (options?.signal?.aborted || isAbortError(error)) return failure('已停止生成');
      this.logger.error('AI', 'Chat failed', errorMessage(error));
      return failure(normalizeModelError(error));
    }
  }

  /** Admits one request or throws. The turns of conversations count too. */
  _checkRateLimit(): void {
    this.requests.admit();
  }

  /** Work in the background waits then, so that the user's own requests are still admitted. */
  isHalfOfRateLimitUsed(): boolean {
    return this.requests.isHalfUsed();
  }

  private generate(config: AiConfig, messages: readonly ChatMessage[], options: OneShotOptions) {
    // With the limit on and maxTokens at 2000, this is 2000; with the limit off or bypassed it is
    // undefined. A maxTokens from the caller goes before it.
    const ownLimit = config.limitMaxTokens && !options.bypassTokenLimit ? config.maxTokens : undefined;
    const requestOptions = buildRequestOptions(config, {
      ...options,
      maxTokens: options.maxTokens ?? ownLimit,
    });
    // A reply is continued only when no limit applies, or the continuations would carry it past
    // that limit.
    const autoContinue = options.autoContinue !== false && requestOptions.maxTokens === undefined;
    return generateText({ model: buildModel(config, this), messages, requestOptions, autoContinue });
  }

  /**
   * The work must be synchronous: a promise returned from it would reject outside this try.
   */
  private attempt<Answer extends ResultEnvelope<unknown>>(
    logLine: string,
    work: () => Answer,
  ): Answer | Failure {
    try {
      return work();
    } catch (error) {
      this.logger.error('AI', logLine, errorMessage(error));
      return failure(errorMessage(error));
    }
  }
}

function findFault({ content, reasoningOnly, truncated }: GeneratedText): string | null {
  // Comes before the truncation test, so a reply that is both empty and cut off is reported as
  // empty.
  if (!content.trim()) return describeEmptyReply(reasoningOnly);
  return truncated ? '模型输出被 token 上限截断，请提高模型输出额度或缩小生成内容' : null;
}

function failure(error: string): Failure {
  return { success: false, error };
}
