import path from 'node:path';
import { decodePercent } from '../../../../../common/markdown/decodePercent';
import { changeOutsideCode } from '../../outsideCode';
import { changeLinks, isAddress, toMarkdownLink } from '../../wikiLinks';
import { DESTINATION, WIKI_LINK } from './references';

interface VaultNote {
  /** Below the vault, without extension and in lower case. */
  readonly place: string;
  readonly title: string;
}

const NOTE_EXTENSION = /\.(?:md|markdown)$/i;
const EMBEDDED_NOTE = /(?<=!\[\[)[^[\]|#\\]+/g;
const MARKDOWN_LINK = new RegExp(String.raw`(?<!!)\[([^[\]]+)\]${DESTINATION}`, 'g');
/** Such a title would end a link. */
const UNFIT_FOR_LINK = /[|#]|\]\]|\]$|^$/;

/** The notes of a vault. Links in a vault name files, but the program finds a linked note by its title. */
export class VaultNotes {
  /** By the name of the file. */
  private readonly notes = new Map<string, VaultNote[]>();

  constructor(private readonly vaultPath: string) {}

  add(filePath: string, title: string): void {
    const place = toPlace(path.relative(this.vaultPath, filePath).replaceAll(path.sep, '/'));
    const name = path.posix.basename(place);
    const sameName = this.notes.get(name);
    if (sameName) sameName.push({ place, title });
    else this.notes.set(name, [{ place, title }]);
  }

  /** Makes the links of a note name the titles of the notes that they lead to. */
  async linkByTitle(text: string, notePath: string): Promise<string> {
    if (!/\[\[|\]\(/.test(text)) return text;
    const folder = path.relative(this.vaultPath, path.dirname(notePath)).replaceAll(path.sep, '/');
    const find = (target: string) => this.findTitle(target, folder.toLowerCase());
    const change = (piece: string, bar: string) =>
      piece
        .replace(WIKI_LINK, (link, target: string, section = '', name?: string) => {
          const title = find(target);
          if (title) return toWikiLink(title, section, bar + (name ?? nameOf(target)));
          return isAddress(target) ? toMarkdownLink(name ?? target, target + section) : link;
        })
        .replace(EMBEDDED_NOTE, (target) => find(target) ?? target)
        .replace(MARKDOWN_LINK, (link, name: string, inBrackets?: string, bare = '') => {
          const [, file = '', section = ''] = /^([^#]*)(.*)/.exec(decodePercent(inBrackets ?? bare)) ?? [];
          const title = NOTE_EXTENSION.test(file) ? find(file) : undefined;
          return title ? toWikiLink(title, section, bar + name) : link;
        });
    return changeOutsideCode(text, (visible) => changeLinks(visible, change));
  }

  /** A file beside the note comes first, then one at that place in the vault, and at last one in any folder. */
  private findTitle(target: string, folder: string): string | undefined {
    const place = toPlace(target.trim().replace(/^\/+/, ''));
    const sameName = this.notes.get(path.posix.basename(place)) ?? [];
    const beside = path.posix.join(folder, place);
    const found =
      sameName.find((note) => note.place === beside) ??
      sameName.find((note) => note.place === place) ??
      sameName.find((note) => note.place.endsWith(`/${place}`));
    return found && !UNFIT_FOR_LINK.test(found.title) ? found.title : undefined;
  }
}

function toPlace(file: string): string {
  return file.replace(NOTE_EXTENSION, '').toLowerCase();
}

function nameOf(target: string): string {
  return path.posix.basename(target.trim()).replace(NOTE_EXTENSION, '');
}

function toWikiLink(title: string, section: string, barAndName: string): string {
  return `[[${title}${section}${barAndName.endsWith(`|${title}`) ? '' : barAndName}]]`;
}
