/*
 * Passes the assistant's query to the web search service, with the wanted count and the signal
 * that can abort it. A missing service, a blank query and a failed search are answered with an
 * error.
 */
import { numberOf, textOf } from '../../../../utils/givenValues';
import type { Tools } from '../types';

export const webSearchTools: Tools = {
  async web_search(args, { webSearchService }, { abortSignal }) {
    if (!webSearchService) return { error: '联网搜索服务不可用' };
    const query = textOf(args.query).trim();
    if (query === '') return { error: '缺少搜索关键词 query' };

    const outcome = await webSearchService.search(query, { count: numberOf(args.count), abortSignal });
    if (!outcome.success) return { error: outcome.error };
    return { query, result_count: outcome.results.length, results: outcome.results };
  },
};
