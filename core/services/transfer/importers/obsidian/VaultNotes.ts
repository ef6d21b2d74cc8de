import { changeOutsideCode } from '../../outsideCode';
import { linkByTitle } from './linkByTitle';
import type { FileLink } from './references';
import { VaultFiles } from './VaultFiles';

/** Knows which note of a vault a link means. */
export class VaultNotes {
  private readonly files: VaultFiles;

  constructor(
    vaultPath: string,
    files: readonly string[],
    private readonly getTitle: (file: string) => Promise<string | undefined>,
    /** Whether a link means a file that is no note. */
    private readonly isOtherFile: (link: FileLink, notePath: string) => boolean,
  ) {
    this.files = new VaultFiles(vaultPath, files);
  }

  /** Makes the links of a note name the titles of the notes that they lead to. */
  async link(text: string, notePath: string): Promise<string> {
    const titles = new Map<string, string | undefined>();
    linkByTitle(text, (link) => {
      const file = this.files.find(link, notePath);
      if (file) titles.set(file, undefined);
      return undefined;
    });
    for (const file of titles.keys()) titles.set(file, await this.getTitle(file));

    const change = (piece: string) =>
      linkByTitle(
        piece,
        (link) => titles.get(this.files.find(link, notePath) ?? ''),
        (link) => this.isOtherFile(link, notePath),
      );
    // Most links name a title already, and telling code from text takes a while.
    return change(text) === text ? text : changeOutsideCode(text, change);
  }
}
