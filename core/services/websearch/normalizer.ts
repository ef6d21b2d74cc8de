import { fieldsOf } from '../../../common/isRecord';
import type { WebSearchResult } from '../../../common/types/ai/ai';
import { jsonOrNothing } from '../../utils/jsonOrNothing';

/** The names under which endpoints send each part of a result, the preferred one first. */
const FIELD_NAMES = {
  title: ['Title', 'title', 'Name', 'name', 'SiteName', 'site_name', 'article_title'],
  url: ['Url', 'url', 'Link', 'link', 'article_url', 'share_url'],
  snippet: [
    'Summary',
    'summary',
    'Snippet',
    'snippet',
    'Description',
    'description',
    'abstract',
    'introduction',
  ],
};

/** Lines, and results, that are looked at. A few dozen are real, and a flood of broken ones would hold up the core. */
const MAX_PIECES = 10_000;

/** One line, without the quotes and backticks that some endpoints put around a value. */
export function cleanText(value: unknown): string {
  const line = String(value ?? '').replace(/\s+/g, ' ');
  // Each run is tried once, from its beginning: a page full of quotes must not halt the core.
  return line.replace(/^[ `'"]+|(?<![ `'"])[ `'"]+$/g, '');
}

/** An answer is one JSON document, or one on each line, with or without the "data:" of an event stream. */
export function extractPayloads(text: string): unknown[] {
  const whole = jsonOrNothing(text.trim());
  if (whole) return [whole];
  return text
    .split('\n', MAX_PIECES)
    .map((line) =>
      jsonOrNothing(
        line
          .trim()
          .replace(/^data:/, '')
          .trim(),
      ),
    )
    .filter(Boolean);
}

export function extractError(payloads: readonly unknown[], status: number): string {
  return payloads.map(messageOf).find(Boolean) ?? `联网搜索失败 (${status})`;
}

/** The error that an answer reports in spite of its good status, or the empty text. */
export function extractInlineError(payloads: readonly unknown[]): string {
  return payloads.map(inlineErrorOf).find(Boolean) ?? '';
}

export function normalizeResults(payloads: readonly unknown[]): WebSearchResult[] {
  const results = new Map<string, WebSearchResult>();
  for (const result of payloads.flatMap(itemsOf).slice(0, MAX_PIECES).map(toResult)) {
    const key = `${result.title}::${result.url}`;
    if ((result.title || result.snippet) && !results.has(key)) results.set(key, result);
  }
  return [...results.values()];
}

function inlineErrorOf(payload: unknown): string {
  const { code, Code, error_code, success } = fieldsOf(payload);
  if (String(code ?? Code ?? error_code).toLowerCase() === 'invalid_request') {
    return messageOf(payload) || '联网搜索请求参数错误';
  }
  return success === false ? messageOf(payload) : '';
}

function messageOf(payload: unknown): string {
  const { message, msg, error } = fieldsOf(payload);
  const found = message || msg || fieldsOf(error).message || error || '';
  return typeof found === 'object' ? JSON.stringify(found) : String(found);
}

function itemsOf(payload: unknown): unknown[] {
  const { Result, data, results } = fieldsOf(payload);
  return [fieldsOf(Result).WebResults, data, results]
    .filter(Array.isArray)
    .flat()
    .flatMap((candidate) => {
      const { articles } = fieldsOf(candidate);
      return Array.isArray(articles) ? articles : [candidate];
    });
}

function toResult(item: unknown): WebSearchResult {
  const fields = fieldsOf(item);
  const first = (names: readonly string[]) => cleanText(names.map((name) => fields[name]).find(Boolean));
  return {
    title: first(FIELD_NAMES.title),
    url: first(FIELD_NAMES.url),
    snippet: first(FIELD_NAMES.snippet),
  };
}
