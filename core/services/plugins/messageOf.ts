import { fieldsOf } from '../../../common/isRecord';

/**
 * What a plugin says of its failure. It has an `Error` of its own, so what it throws is not known by its class. Nothing
 * where that can't be told: an object may have no way to become a text, and must not end whoever asks.
 */
export function messageOf(thrown: unknown): string {
  try {
    const { message } = fieldsOf(thrown);
    return typeof message === 'string' && message !== '' ? message : String(thrown ?? '');
  } catch {
    return '';
  }
}
