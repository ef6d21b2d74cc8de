import { isRecord } from '../../../../common/isRecord';
import type { GrowingReply } from '../GrowingReply';
import type { ModelDescription, RequestContext, RequestOptions } from '../types';

export interface SendOptions extends RequestOptions {
  /** The server has said that it is still at work. */
  readonly onKeepAlive: () => void;
}

/** One of the ways in which providers are spoken to. */
export interface WireFormat {
  send(model: ModelDescription, context: RequestContext, options: SendOptions): Promise<Response>;
  /** The events as they come. The clients' own iterators hide the end mark and stumble over empty events. */
  readonly readEvents: (response: Response) => AsyncIterable<ServerEvent>;
  /** Adds one event to the reply. */
  readonly readChunk: (chunk: Fields, reply: GrowingReply) => void;
}

export interface ServerEvent {
  readonly event: string | null;
  readonly data: string;
}

export type Fields = Readonly<Record<string, unknown>>;

// Custom endpoints leave out whatever they like, so nothing of a chunk is taken on trust.

export function listOf(value: unknown): Fields[] {
  return Array.isArray(value) ? value.filter(isRecord) : [];
}

export function textOf(value: unknown): string {
  return typeof value === 'string' ? value : '';
}

export function numberOf(value: unknown): number | undefined {
  return typeof value === 'number' ? value : undefined;
}
