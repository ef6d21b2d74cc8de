import { isRecord } from '../../../common/isRecord';
import type { CallParams } from '../../../common/widgetFrame/messages';

const MAX_DEPTH = 100;
/** Several times as many keep the window and the core busy for minutes, or end them for want of memory. */
const MAX_VALUES = 200_000;

/**
 * The same as JSON has it, or nothing where that can't be. A frame can send any value that the browser copies, and the
 * core closes the connection of a page whose message it can't unpack.
 */
export function toJsonParams(params: CallParams): CallParams | undefined {
  if (!isModest(params)) return undefined;
  try {
    const plain: unknown = JSON.parse(JSON.stringify(params));
    return isRecord(plain) ? plain : undefined;
  } catch (error) {
    console.warn('[widgets] 组件发送了无法转换的数据:', error);
    return undefined;
  }
}

/** In a small message a few lists can hold each other many times, and JSON writes each of them out. */
function isModest(params: CallParams): boolean {
  let left = MAX_VALUES;
  const fits = (value: unknown, levels: number): boolean => {
    if (typeof value !== 'object' || value === null) return true;
    left -= countValues(value);
    return levels > 0 && left >= 0 && Object.values(value).every((inner) => fits(inner, levels - 1));
  };
  return fits(params, MAX_DEPTH);
}

/** Without a look at them: a list can be long and empty, and JSON writes bytes like fields. */
function countValues(value: object): number {
  if (Array.isArray(value)) return value.length;
  return ArrayBuffer.isView(value) ? value.byteLength : Object.keys(value).length;
}
