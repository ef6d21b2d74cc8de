import { decodePercent } from '../../../../../common/markdown/decodePercent';
import { BOARD_LABEL, writeNoteAddress } from '../../../../../common/markdown/noteAddresses';
import { NOTE_EXTENSION } from './linkByTitle';
import { DESTINATION, type FileLink } from './references';

/** A vault shows a whiteboard by the note that stands for it. Without wiki links, the label tells. */
const SHOWN = new RegExp(
  String.raw`!\[\[([^[\]|#\\]+)(?:\\?\|[^[\]]*)?\]\]|\[${BOARD_LABEL}\]${DESTINATION}`,
  'g',
);

/** Shows those whiteboards in a note for which `findId` answers an id. */
export function showBoards(text: string, findId: (link: FileLink) => string | undefined): string {
  return text.replace(SHOWN, (written, embedded?: string, inBrackets?: string, bare = '') => {
    const place = embedded?.trim() ?? decodePercent(inBrackets ?? bare);
    const isNote = embedded !== undefined || NOTE_EXTENSION.test(place);
    const reference = isNote ? findId({ type: embedded ? 'wiki' : 'markdown', place }) : undefined;
    return reference ? `[${BOARD_LABEL}](${writeNoteAddress({ kind: 'whiteboard', reference })})` : written;
  });
}
