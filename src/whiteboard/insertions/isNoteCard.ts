/*
 * Recognises a note's card by the kind in its customData; a missing element is none.
 */
import { isRecord } from '../../../common/isRecord';

export const CARD_KIND = 'note-reference';

export function isNoteCard(
  element: { readonly id: string; readonly customData?: unknown } | undefined,
): boolean {
  return isRecord(element?.customData) && element.customData.kind === CARD_KIND;
}
