import path from 'node:path';
import { NOTE_EXTENSION } from './linkByTitle';
import type { FileLink } from './references';

interface KnownFile {
  readonly file: string;
  readonly key: string;
}

/** Files of a vault by what links call them. */
export class VaultFiles {
  private readonly byName = new Map<string, KnownFile[]>();

  constructor(
    private readonly vaultPath: string,
    files: readonly string[],
  ) {
    for (const file of files) {
      const known = { file, key: this.toKey(file) };
      const sameName = this.listNamed(known.key);
      if (sameName.push(known) === 1) this.byName.set(path.posix.basename(known.key), sameName);
    }
  }

  /**
   * Where a link's file can lie, the likeliest first. Vaults write wiki links from the top where files share a name; Markdown
   * begins beside the note.
   */
  listPlaces({ type, place }: FileLink, notePath: string): string[] {
    const atTop = path.join(this.vaultPath, place);
    const besideNote = path.join(path.dirname(notePath), place);
    if (/^\.\.[\\/]/.test(place)) return [besideNote];
    if (/^[\\/]/.test(place)) return [atTop];
    const isFromTop = type === 'wiki' && !/^\.[\\/]/.test(place);
    return isFromTop ? [atTop, besideNote] : [besideNote, atTop];
  }

  find(link: FileLink, notePath: string): string | undefined {
    for (const place of this.listPlaces(link, notePath)) {
      const found = this.findAt(place);
      if (found) return found;
    }
    return this.findBelow(link.place);
  }

  /** The file at a place, also if its name is written otherwise there. */
  findAt(place: string): string | undefined {
    const key = this.toKey(place);
    const found = this.listNamed(key).filter((known) => known.key === key);
    return (found.find(({ file }) => file === place) ?? found[0])?.file;
  }

  /**
   * A link can leave out the folders above. Where it names some, the file has to lie in these. The first ones can be those in
   * which this folder lay, when it was taken out of a vault.
   */
  findBelow(place: string): string | undefined {
    const end = `/${toPlainKey(place).replace(/^\/+/, '')}`;
    const above = `/${toPlainKey(path.basename(this.vaultPath))}/`;
    const sameName = this.listNamed(end);
    const found =
      sameName.find(({ key }) => `/${key}`.endsWith(end)) ??
      sameName.find(({ key }) => end.endsWith(above + key));
    return found?.file;
  }

  private listNamed(key: string): KnownFile[] {
    return this.byName.get(path.posix.basename(key)) ?? [];
  }

  private toKey(file: string): string {
    return toPlainKey(path.relative(this.vaultPath, file).replaceAll(path.sep, '/'));
  }
}

/** A Mac takes the letters of names apart, and texts have them whole. */
function toPlainKey(place: string): string {
  return place.replace(NOTE_EXTENSION, '').normalize('NFC').toLowerCase();
}
