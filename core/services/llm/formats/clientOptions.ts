/// <reference lib="es2024.string" />
import { fetchAtHome } from '../../../utils/fetchAtHome';
import type { ModelDescription } from '../types';
import { toReadableAnswer } from './readableAnswer';
import type { SendOptions } from './WireFormat';

/**
 * What both clients are made with. Of their headers only those named here leave the computer: the others describe the
 * system, or come from the environment and are not meant for the user's endpoint.
 */
export function clientOptions(
  model: ModelDescription,
  options: SendOptions,
  formatHeaders: readonly string[],
) {
  const kept = new Set(['accept', 'content-type', ...formatHeaders]);
  const fetch = async (url: string | URL | Request, { headers, body, ...others }: RequestInit = {}) => {
    const answer = await fetchAtHome(url instanceof Request ? url.url : url, {
      ...others,
      headers: [
        ...[...new Headers(headers)].filter(([name]) => kept.has(name)),
        ...Object.entries(model.headers ?? {}),
      ],
      body: typeof body === 'string' ? toWellFormedJson(body) : body,
      hasOwnTimeLimit: true,
    });
    return toReadableAnswer(answer, options.onKeepAlive);
  };
  const { apiKey, timeoutMs } = options;
  return {
    apiKey,
    baseURL: model.baseUrl,
    timeout: Math.ceil(timeoutMs),
    maxRetries: 0,
    logLevel: 'off',
    fetch,
  } as const;
}

/** A cut can halve an emoji, and providers refuse the whole request for such a half. */
export function toWellFormedJson(json: string): string {
  // Only halves are written as escapes.
  if (!/\\ud[89a-f]/.test(json)) return json;
  return JSON.stringify(JSON.parse(json), (_key, value) =>
    typeof value === 'string' ? value.toWellFormed() : value,
  );
}
