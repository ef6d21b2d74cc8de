import { createHash } from 'node:crypto';
import type { Words } from '../../../dao/memories/RecentItems';
import { markStoredTime } from '../../../utils/time/storedTime';
import type { Metadata } from '../items';

/** A note or a todo, as the indexer needs to know it. */
export interface IndexItem {
  readonly kind: 'note' | 'todo';
  readonly id: number;
  readonly createdAt: string;
  readonly updatedAt: string;
  /** Changes when the memory has to. */
  readonly hash: string;
  readonly words: Words;
  readonly metadata: Metadata;
  /** It is too short to mean anything. */
  readonly isTrivial?: boolean;
  /** It is probably still being written, and a summary now would be wasted. */
  readonly isSettling?: boolean;
  /** May ask the language model. Empty when there is nothing to remember. */
  toText(): string | Promise<string>;
}

export function hashOf(parts: readonly unknown[]): string {
  const text = parts.map((part) => String(part ?? '')).join('\u0001');
  return createHash('sha1').update(text).digest('hex').slice(0, 16);
}

/** The database's own form is UTC. What cannot be read gives 0. */
export function parseDbTime(text: unknown): number {
  return typeof text === 'string' ? Date.parse(markStoredTime(text)) || 0 : 0;
}
