import { existsSync } from 'node:fs';
import path from 'node:path';
import { toTitleKey } from '../../../../../common/markdown/wikiLinks';
import { stemOf } from '../../../../utils/files/filePaths';
import { findFirstHeading, toTitle } from '../../outsideCode';
import { readAhead } from '../readAhead';

/** The titles that the files of one vault give their notes. A link finds its note by the title, so no two share one. */
export class FileTitles {
  private readonly isVault: boolean;
  private readonly repeatedNames: ReadonlySet<string>;
  private repeatedHeadings: ReadonlySet<string> = new Set();

  constructor(
    private readonly vaultPath: string,
    private readonly files: readonly string[],
  ) {
    this.isVault = isInVault(vaultPath);
    this.repeatedNames = findRepeated(files.map(nameOf));
  }

  /** Days and meetings often begin with the same heading. */
  async compareHeadings(readFile: (file: string) => Promise<string>): Promise<void> {
    if (this.isVault) return;
    const headings: string[] = [];
    for (const { content } of readAhead(this.files, readFile)) {
      const text = await content.catch(() => ''); // Told when it is imported.
      headings.push(toTitleKey(/^#[ \t]+(\S.*)$/m.exec(text)?.[1] ?? ''));
    }
    this.repeatedHeadings = findRepeated(headings);
  }

  /** In a vault, users know their notes by the files. The names of other folders can be such as nobody ever saw. */
  async getTitle(file: string, text: string): Promise<string> {
    const heading = this.isVault ? '' : await findFirstHeading(text);
    if (heading && !this.repeatedHeadings.has(toTitleKey(heading))) return toTitle(heading);
    if (!this.repeatedNames.has(nameOf(file))) return stemOf(file);
    const folder = path.relative(this.vaultPath, path.dirname(file));
    return [...folder.split(path.sep), stemOf(file)].filter(Boolean).join('/');
  }
}

function nameOf(file: string): string {
  return stemOf(file).toLowerCase();
}

function findRepeated(names: readonly string[]): ReadonlySet<string> {
  const known = new Set<string>();
  return new Set(names.filter((name) => known.size === known.add(name).size));
}

function isInVault(folder: string): boolean {
  if (existsSync(path.join(folder, '.obsidian'))) return true;
  const parent = path.dirname(folder);
  return parent !== folder && isInVault(parent);
}
