import path from 'node:path';
import { changeOutsideCode } from '../../outsideCode';
import { linkByTitle, NOTE_EXTENSION } from './linkByTitle';

interface VaultFile {
  readonly file: string;
  /** Below the vault, without extension and in lower case. */
  readonly place: string;
}

/** Knows which note of a vault a link means. */
export class VaultNotes {
  private readonly filesByName = new Map<string, VaultFile[]>();

  constructor(
    private readonly vaultPath: string,
    files: readonly string[],
    private readonly getTitle: (file: string) => Promise<string | undefined>,
  ) {
    for (const file of files) {
      const place = toPlace(this.toVaultPath(file));
      const name = path.posix.basename(place);
      const sameName = this.filesByName.get(name);
      if (sameName) sameName.push({ file, place });
      else this.filesByName.set(name, [{ file, place }]);
    }
  }

  /** Makes the links of a note name the titles of the notes that they lead to. */
  async link(text: string, notePath: string): Promise<string> {
    const titles = new Map<string, string | undefined>();
    linkByTitle(text, (target) => {
      titles.set(target, undefined);
      return undefined;
    });
    const folder = toPlace(this.toVaultPath(path.dirname(notePath)));
    for (const target of titles.keys()) {
      const title = await this.findTitle(target, folder);
      if (title) titles.set(target, title);
    }

    const change = (piece: string) => linkByTitle(piece, (target) => titles.get(target));
    // Most links name a title already, and telling code from text takes a while.
    return change(text) === text ? text : changeOutsideCode(text, change);
  }

  /** A file beside the note comes first, then one at that place in the vault, and at last one in any folder. */
  private async findTitle(target: string, folder: string): Promise<string | undefined> {
    const place = toPlace(target.trim().replace(/^\/+/, ''));
    const sameName = this.filesByName.get(path.posix.basename(place)) ?? [];
    const beside = path.posix.join(folder, place);
    const found =
      sameName.find((note) => note.place === beside) ??
      sameName.find((note) => note.place === place) ??
      sameName.find((note) => note.place.endsWith(`/${place}`));
    return found && this.getTitle(found.file);
  }

  private toVaultPath(file: string): string {
    return path.relative(this.vaultPath, file).replaceAll(path.sep, '/');
  }
}

function toPlace(file: string): string {
  return file.replace(NOTE_EXTENSION, '').toLowerCase();
}
