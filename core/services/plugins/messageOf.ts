import { fieldsOf } from '../../../common/isRecord';

/** A plugin has an `Error` of its own, so what it throws is not known by its class. */
export function messageOf(thrown: unknown): string {
  const { message } = fieldsOf(thrown);
  return typeof message === 'string' && message !== '' ? message : String(thrown ?? '');
}
