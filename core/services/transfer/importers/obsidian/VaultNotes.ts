import { changeOutsideCode } from '../../outsideCode';
import { showBoards } from './boards';
import { nameOf } from './FileTitles';
import { linkByTitle } from './linkByTitle';
import type { LinkedNote } from './ParsedFiles';
import type { FileLink } from './references';
import { VaultFiles } from './VaultFiles';

type FindNote = (link: FileLink) => LinkedNote | undefined;

/** Knows which note of a vault a link means. */
export class VaultNotes {
  private readonly places: VaultFiles;

  constructor(
    vaultPath: string,
    private readonly files: readonly string[],
    private readonly getNote: (file: string) => Promise<LinkedNote | undefined>,
    /** Whether a link means a file that is no note. */
    private readonly isOtherFile: (link: FileLink, notePath: string) => boolean,
  ) {
    this.places = new VaultFiles(vaultPath, files);
  }

  /** Makes the links of a note name the titles of the notes that they lead to. */
  link(text: string, notePath: string): Promise<string> {
    const isOther = (link: FileLink) => this.isOtherFile(link, notePath);
    return this.change(text, notePath, (piece, find) =>
      linkByTitle(piece, (link) => find(link)?.title, isOther),
    );
  }

  /** A whiteboard stands in a note by its id. */
  showBoards(text: string, notePath: string): Promise<string> {
    return this.change(text, notePath, (piece, find) =>
      showBoards(piece, (link) => {
        const note = find(link);
        return note?.drawing && note.sync_id;
      }),
    );
  }

  async findId(name: string, notePath: string): Promise<string | undefined> {
    const file = this.places.find({ type: 'wiki', place: name }, notePath);
    return file && (await this.getNote(file))?.sync_id;
  }

  /** Nothing where several notes could be meant: an export numbers the files of one title. */
  async findTitled(name: string): Promise<string | undefined> {
    const isCut = name.endsWith('…');
    const wanted = isCut ? name.slice(0, -1) : name;
    const [file, ...others] = this.files.filter((candidate) => {
      const found = nameOf(candidate);
      return isCut ? found.startsWith(wanted) : [found, found.replace(/-\d+$/, '')].includes(wanted);
    });
    return file && others.length === 0 ? (await this.getNote(file))?.sync_id : undefined;
  }

  private async change(
    text: string,
    notePath: string,
    change: (piece: string, find: FindNote) => string,
  ): Promise<string> {
    const found = new Map<string, LinkedNote | undefined>();
    change(text, (link) => {
      const file = this.places.find(link, notePath);
      if (file) found.set(file, undefined);
      return undefined;
    });
    for (const file of found.keys()) found.set(file, await this.getNote(file));

    const changePiece = (piece: string) =>
      change(piece, (link) => found.get(this.places.find(link, notePath) ?? ''));
    // Most links name a title already, and telling code from text takes a while.
    return changePiece(text) === text ? text : changeOutsideCode(text, changePiece);
  }
}
