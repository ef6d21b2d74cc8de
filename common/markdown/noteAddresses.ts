import { decodePercent } from './decodePercent';

/** What the link to a whiteboard says that a note shows. */
export const BOARD_LABEL = '关联画布';

const ADDRESS = /app:\/\/(note|whiteboard)\/([^\s()<>"'\\/?#]+)/gi;
/** In the scene of a whiteboard. */
const CARD_REFERENCE = /(?<="reference": ?")[^"\\]+/g;
const WHOLE = new RegExp(`^${ADDRESS.source}$`, 'i');

interface NoteAddress {
  readonly kind: string;
  /** The note's `sync_id`, or the `id` of one that has none. */
  readonly reference: string;
}

export function parseNoteAddress(address: unknown): NoteAddress | undefined {
  const [, kind = '', reference = ''] = (typeof address === 'string' && WHOLE.exec(address)) || [];
  return kind ? { kind: kind.toLowerCase(), reference: decodePercent(reference) } : undefined;
}

export function writeNoteAddress({ kind, reference }: NoteAddress): string {
  return `app://${kind}/${encodeURIComponent(reference)}`;
}

/** Lets a note, or the scene of a whiteboard, name notes by the ids that these have got instead of their former ones. */
export function renewReferences(content: string, newIds: ReadonlyMap<string, string>): string {
  return content
    .replace(ADDRESS, (address, kind: string, written: string) => {
      const reference = newIds.get(decodePercent(written));
      return reference ? writeNoteAddress({ kind, reference }) : address;
    })
    .replace(CARD_REFERENCE, (reference) => newIds.get(reference) ?? reference);
}
