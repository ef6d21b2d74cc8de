import type { WidgetManifest } from '../../../common/types/widgets/widget';
import { parseManifest } from './manifest';
import { WidgetError } from './WidgetError';

/** In UTF-16 units, not in bytes. */
export const MAX_CODE_LENGTH = 2 * 1024 * 1024;

/** The manifest of a document that may be stored. */
export function validateCode(code: unknown): WidgetManifest {
  if (typeof code !== 'string' || code.trim() === '') throw new WidgetError('INVALID_CODE', '组件代码为空');
  if (code.length > MAX_CODE_LENGTH) throw new WidgetError('INVALID_CODE', '组件代码超过 2MB 上限');
  const { manifest, error } = parseManifest(code);
  if (error) throw new WidgetError('INVALID_MANIFEST', error);
  return manifest;
}
