import { isRecord } from '../../../common/isRecord';
import type { CallParams } from '../../../common/widgetFrame/messages';

const MAX_DEPTH = 100;

/**
 * The same as JSON has it, or nothing where that can't be. A frame can send any value that the browser copies, and the
 * core closes the connection of a page whose message it can't unpack.
 */
export function toJsonParams(params: CallParams): CallParams | undefined {
  try {
    const plain: unknown = JSON.parse(JSON.stringify(params));
    return isRecord(plain) && !isDeeperThan(MAX_DEPTH, plain) ? plain : undefined;
  } catch (error) {
    console.warn('[widgets] 组件发送了无法转换的数据:', error);
    return undefined;
  }
}

function isDeeperThan(levels: number, value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return levels === 0 || Object.values(value).some((inner) => isDeeperThan(levels - 1, inner));
}
