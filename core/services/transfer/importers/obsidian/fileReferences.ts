import path from 'node:path';
import { readPlace } from '../../../externalFiles/localImages';
import { LABEL, toMarkdownLink } from '../../wikiLinks';
import { NOTE_EXTENSION } from './linkByTitle';
import { DESTINATION, type FileLink, SIZE } from './references';

interface FileReference extends FileLink {
  /** In the note itself, not behind a link. */
  readonly isShown: boolean;
}

const WIKI_REFERENCE = /(!?)\[\[([^[\]]+)\]\]/g;
const REFERENCE = new RegExp(String.raw`(?<!\\)(!?)\[(${LABEL})\]${DESTINATION}`, 'g');

/** What follows a file's name. Sought once in each part of a path, or a thousand # would take a thousand searches. */
const SECTION = /((?:^|[./\\])[^#./\\]*)#[^./\\]*$/;

/** Gives the files that a text shows or links to, other than notes, the targets that `find` answers. */
export function changeFileReferences(
  text: string,
  find: (reference: FileReference) => string | undefined,
): string {
  const findFile = (type: FileLink['type'], mark: string, target: string) => {
    const place = readPlace(target)?.replace(SECTION, '$1');
    const isFile = place && /\.\w+$/.test(place) && !NOTE_EXTENSION.test(place);
    return isFile ? find({ type, place, isShown: mark === '!' }) : undefined;
  };
  return text
    .replace(WIKI_REFERENCE, (written, mark: string, inner: string) => {
      const [target = '', name = ''] = inner.split(/\\?\|/);
      const found = findFile('wiki', mark, target);
      const label = name && !SIZE.test(name) ? name : path.posix.basename(target.trim());
      return found ? mark + toMarkdownLink(label, found) : written;
    })
    .replace(
      REFERENCE,
      (written, mark: string, label: string, inBrackets?: string, bare = '', title = '') => {
        const found = findFile('markdown', mark, inBrackets ?? bare);
        return found ? mark + toMarkdownLink(label, found, title) : written;
      },
    );
}
