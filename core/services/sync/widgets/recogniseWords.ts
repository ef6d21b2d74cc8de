import { fieldsOf } from '../../../../common/isRecord';
import type { WidgetSyncRecord } from '../../../dao/widgets/syncRecords';
import { parseManifest } from '../../widgets/manifest';

interface Place {
  readonly id: string;
  readonly collection: string;
  readonly field: string;
}

export type WordTest = (place: Place, text: string) => boolean;

/** An address, a number, a colour or an id. */
const TOKEN = /^[!-~]*[\d#/:@_][!-~]*$/;

/**
 * Tells a line that somebody has written from a choice, of which only one can count. The widget has to call the field a text,
 * and neither its program nor another record may offer the same words.
 */
export function recogniseWords(records: readonly WidgetSyncRecord[], code: string): WordTest {
  let data: Readonly<Record<string, unknown>> | undefined;
  return ({ id, collection, field }, text) => {
    data ??= parseManifest(code).manifest.data;
    if (fieldsOf(data[collection])[field] !== 'text') return false;
    if (text.trim() === '' || text.includes('\n') || TOKEN.test(text)) return false;
    if ([`'${text}'`, `"${text}"`, `\`${text}\``, `>${text}<`].some((offer) => code.includes(offer)))
      return false;
    return !records.some(
      (other) => other.id !== id && other.collection === collection && other.fields[field] === text,
    );
  };
}
