import { UniqueNames } from '../fileNames';
import type { ZipEntry } from '../writeZip';

/** A folder in a bundle, with copies of files under names for people. */
export class BundleFolder {
  readonly entries: ZipEntry[] = [];
  private readonly names = new UniqueNames();

  constructor(private readonly name: string) {}

  /** Answers the link to the copy. */
  add(file: string, fileName: string): string {
    const name = this.names.take(fileName);
    this.entries.push({ name: `${this.name}/${name}`, file });
    return `${this.name}/${toLink(name)}`;
  }
}

/** Parentheses in pairs are harmless; one alone would end the link too early in Markdown. */
function toLink(fileName: string): string {
  const link = encodeURIComponent(fileName);
  const hasLoneOne = /[()]/.test(link.replace(/\([^()]*\)/g, ''));
  return hasLoneOne ? link.replaceAll('(', '%28').replaceAll(')', '%29') : link;
}
