/*
 * Builds a new message from whatever a frame has posted, taking over only the fields that its type
 * knows. Texts are cut to a limit and bad numbers replaced, but a message that makes no sense
 * without a field is dropped whole. The method and the parameters of a call pass as they are, and
 * answerCall looks at them later.
 */
import { isFiniteNumber } from '../../../common/isFiniteNumber';
import { isRecord } from '../../../common/isRecord';
import type { KeyPress } from '../../../common/pageKeys';
import {
  type FrameMessage,
  isTagged,
  MAX_LAYOUT_ISSUES,
  TEXT_LIMITS,
  type WidgetHealth,
} from '../../../common/widgetFrame/messages';

const MAX_KEY_NAME = 30;

/** A widget can post anything. Nothing when it is no message that the page knows. */
export function readFrameMessage(data: unknown): FrameMessage | undefined {
  if (!isTagged(data)) return undefined;
  const { type } = data;
  switch (type) {
    case 'ready':
      return { type };
    case 'rpc':
      // The answer goes back under this id, so a call without one is dropped and gets none.
      if (!isFiniteNumber(data.id)) return undefined;
      return { type, id: data.id, method: data.method, params: isRecord(data.params) ? data.params : {} };
    case 'resize':
      return isFiniteNumber(data.height) ? { type, height: data.height } : undefined;
    case 'error':
      return {
        type,
        message: readText(data.message, TEXT_LIMITS.errorMessage) || '未知错误',
        stack: readText(data.stack, TEXT_LIMITS.stack),
      };
    case 'console':
      return {
        type,
        level: data.level === 'error' ? 'error' : 'warn',
        text: readText(data.text, TEXT_LIMITS.console),
      };
    case 'health':
      return { type, ...readHealth(data) };
    case 'pointer':
      return { type, interactive: Boolean(data.interactive) };
    case 'key':
      return isRecord(data.press) ? { type, press: readPress(data.press) } : undefined;
    default:
      return undefined;
  }
}

/** Objects count as no text: one that a widget made may have no way to become one. */
export function readText(value: unknown, limit: number): string {
  // Null counts as an object here and gives an empty text. Other plain values are written out and
  // then cut: 12345 with a limit of 3 gives "123", and false gives "false".
  return value === undefined || typeof value === 'object' ? '' : String(value).slice(0, limit);
}

function readPress({
  key,
  code,
  ctrlKey,
  shiftKey,
  altKey,
  metaKey,
}: Readonly<Record<string, unknown>>): KeyPress {
  // pressPageKey spreads this into a real keyboard event, so nothing but these six fields may come
  // through. A modifier counts only when it is exactly true, not 1 or "true".
  return {
    key: readText(key, MAX_KEY_NAME),
    code: readText(code, MAX_KEY_NAME),
    ctrlKey: ctrlKey === true,
    shiftKey: shiftKey === true,
    altKey: altKey === true,
    metaKey: metaKey === true,
  };
}

function readHealth(data: Readonly<Record<string, unknown>>): WidgetHealth {
  // A 0 can therefore also mean that the widget sent no usable number.
  const amount = (value: unknown) => (isFiniteNumber(value) ? value : 0);
  // Anything but a list counts as no issues. A long list is cut before its entries are read.
  const issues: readonly unknown[] = Array.isArray(data.issues) ? data.issues : [];
  return {
    text: amount(data.text),
    elements: amount(data.elements),
    height: amount(data.height),
    overflowX: amount(data.overflowX),
    issues: issues.slice(0, MAX_LAYOUT_ISSUES).map((issue) => readText(issue, TEXT_LIMITS.errorMessage)),
  };
}
