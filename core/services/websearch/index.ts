/*
 * Sends a search to the configured endpoint and turns its reply into a uniform list of results. A
 * search checks the settings, settles endpoint and count, and hands a finished request to ask,
 * which posts it, looks for errors in the reply and then normalizes the results. Failures on the
 * way become answers with a message, in which the key is masked. The connection test runs the same
 * path with a fixed query, after stricter checks of the settings.
 */
import { errorMessage } from '../../../common/errorMessage';
import { trimTexts } from '../../../common/trimTexts';
import type { AiConfig, WebSearchResult } from '../../../common/types/ai/ai';
import type { ResultWith } from '../../../common/types/result';
import { fetchAtHome } from '../../utils/fetchAtHome';
import { isEnabledSetting } from '../../utils/isEnabledSetting';
import { withoutSecret } from '../../utils/secrets/withoutSecret';
import { isWebPage, WebPageError } from '../../utils/webPage';
import type { AIService } from '../aiService/AIService';
import { getInstance as getLogger, type Logger } from '../LoggerService';
import { cleanText, extractError, extractInlineError, extractPayloads, normalizeResults } from './normalizer';
import { DEFAULT_PROVIDER, findEndpoint } from './providers';

type SearchOutcome = ResultWith<{ readonly results: readonly WebSearchResult[] }>;

/** Twenty results take a hundredth of it. */
const MAX_ANSWER_BYTES = 4 * 2 ** 20;

interface SearchOptions {
  /**
   * Zero, or what is no number, counts as no wish.
   */
  readonly count?: number;
  readonly abortSignal?: AbortSignal;
  /** Settings that need not be saved. */
  readonly configOverride?: Partial<AiConfig> | null;
}

/** Searches the web through the endpoint that the user has set up. The settings are read anew for each search. */
export class WebSearchService {
  constructor(
    private readonly aiService: Pick<AIService, 'getConfig'>,
    private readonly logger: Logger = getLogger(),
  ) {}

  /** Never throws. */
  async search(
    query: string,
    { count, abortSignal, configOverride }: SearchOptions = {},
  ): Promise<SearchOutcome> {
    if (query.trim() === '') return { success: false, error: '搜索关键词为空' };
    // Declared outside the try so that the catch can mask it. It stays empty when reading the
    // settings is what failed.
    let key = '';
    try {
      const config = configOverride ?? (await this.readConfig());
      key = config.webSearchApiKey ?? '';
      if (!isEnabledSetting(config.webSearchEnabled))
        return { success: false, error: '联网搜索未启用，请在设置中开启' };
      if (!key) return { success: false, error: '请先在设置中配置联网搜索 API 密钥' };

      // Strips the spaces, quotes and backticks that a pasted address may carry, which would make
      // it unparsable.
      const endpoint = cleanText(
        findEndpoint(config.webSearchProvider || DEFAULT_PROVIDER, config.webSearchApiUrl ?? ''),
      );
      if (!URL.canParse(endpoint))
        return { success: false, error: '自定义搜索端点格式不正确，应以 https:// 或 http:// 开头' };
      // The caller's wish goes first, then the setting, then 5. The result is kept within 1 to 20:
      // a wish of 50 becomes 20, 0 falls through to the setting, and -3 becomes 1.
      const wanted = Math.floor(Number(count) || Number(config.webSearchCount) || 5);
      return await this.ask(
        { endpoint, key, query: query.trim(), count: Math.min(20, Math.max(1, wanted)) },
        abortSignal,
      );
    } catch (error) {
      // The signal is asked instead of the error, so a stop reads the same whatever the request
      // threw because of it.
      if (abortSignal?.aborted) return { success: false, error: '联网搜索已取消' };
      const message = withoutSecret(errorMessage(error), key);
      this.logger.error('WebSearch', 'search failed', message);
      return { success: false, error: message };
    }
  }

  /** Without an argument it tries the saved settings, and throws when they can't be read. */
  async testConnection(
    configOverride?: Partial<AiConfig> | null,
  ): Promise<ResultWith<{ readonly message: string; readonly results: readonly WebSearchResult[] }>> {
    // Trimming turns an address of blanks into an empty one, which the check for a custom endpoint
    // then catches.
    const config = configOverride ? trimTexts(configOverride) : await this.readConfig();
    if (!isEnabledSetting(config.webSearchEnabled)) return { success: false, error: '请先开启联网搜索' };
    if (!config.webSearchApiKey) return { success: false, error: '请先填写联网搜索 API 密钥' };
    // findEndpoint falls back to the default endpoint when the own address is empty, so without
    // this check a trial could succeed without having touched a custom one.
    if (config.webSearchProvider === 'custom' && !config.webSearchApiUrl) {
      return { success: false, error: '自定义搜索端点不能为空' };
    }

    // This is a real request. The settings are passed along, so the trial uses exactly those that
    // were checked above.
    const outcome = await this.search('最新 AI 新闻', { count: 3, configOverride: config });
    if (!outcome.success) return outcome;
    const { results } = outcome;
    const [first] = results;
    const message = first
      ? `联网搜索可用，返回 ${results.length} 条结果，首条：${first.title || first.url || '无标题'}`
      : '联网搜索请求成功，但未返回结果';
    return { success: true, message, results };
  }

  private async readConfig(): Promise<Partial<AiConfig>> {
    const answer = await this.aiService.getConfig();
    // Inside search the catch turns this into a failed answer; testConnection lets it through to
    // its caller.
    if (!answer.success) throw new Error(answer.error || '获取配置失败');
    return answer.data ?? {};
  }

  private async ask(
    { endpoint, key, query, count }: SearchRequest,
    signal?: AbortSignal,
  ): Promise<SearchOutcome> {
    const response = await fetchAtHome(endpoint, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${key}` },
      body: JSON.stringify({
        Query: query,
        SearchType: 'web_summary',
        Count: count,
        Filter: { NeedContent: false, NeedUrl: true },
        NeedSummary: true,
      }),
      signal,
      maxBytes: MAX_ANSWER_BYTES,
    });
    const text = await response.text();
    // A web page with a good status holds no results, and would otherwise pass for a search that
    // found nothing.
    if (response.ok && isWebPage(text)) throw new WebPageError();
    const payloads = extractPayloads(text);
    // With a bad status extractError has a fallback text, so the error is never empty and the
    // method ends below. With a good status an empty text means that nothing was reported.
    const error = response.ok ? extractInlineError(payloads) : extractError(payloads, response.status);
    if (error) return { success: false, error: withoutSecret(error, key) };

    // Repeats are gone before the cut, so they take no places from real results.
    const results = normalizeResults(payloads).slice(0, count);
    if (results.length === 0) {
      // The text is masked before it is cut: the other way round, a key that straddles the cut
      // would leave its first part in the log.
      const details = {
        endpoint: withoutSecret(endpoint, key),
        query,
        payloads: payloads.length,
        text: withoutSecret(text, key).slice(0, 500),
      };
      this.logger.warn('WebSearch', 'search returned empty results', details);
    }
    return { success: true, results };
  }
}

/**
 * What search has already settled: a parsable endpoint, a key that is not empty, a trimmed query
 * and a count from 1 to 20.
 */
interface SearchRequest {
  readonly endpoint: string;
  readonly key: string;
  readonly query: string;
  readonly count: number;
}
