import { isRecord } from '../../../common/isRecord';
import type { ToolArguments } from '../../../common/types/ai/conversation';

// A model wrote the arguments of a card, so any of them may be missing or of another type.

export function readText(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}

export function readRecords(value: unknown): ToolArguments[] {
  return Array.isArray(value) ? value.filter(isRecord) : [];
}
