import path from 'node:path';
import { toTitleKey } from '../../../../../common/markdown/wikiLinks';
import type { StoredTime } from '../../../../../common/types/stored';
import type { NoteDAO } from '../../../../dao/NoteDAO';
import type { NoteOrigin } from '../../../../dao/notes/NoteLists';
import { stemOf } from '../../../../utils/files/filePaths';
import { isNamedUntitled } from '../../exporters/obsidian/untitledNote';
import { findTitle, toTitle } from '../../outsideCode';
import { readHtmlBlocks } from '../../readHtmlBlocks';
import { readAhead } from '../readAhead';
import { findVault } from './findVault';
import { type FrontMatter, parseFrontMatter } from './frontMatter';
import { isOwnExport, readTitle } from './noteFields';

interface ArrivingText {
  readonly created: StoredTime | null;
  readonly text: string;
}

/** The titles that the files of one vault give their notes. A link finds its note by the title, so no two share one. */
export class FileTitles {
  private readonly isVault: boolean;
  private readonly names: ReadonlySet<string>;
  private readonly repeatedNames: ReadonlySet<string>;
  private repeatedTitles: ReadonlySet<string> = new Set();
  /** Notes that were here before, by the keys of their titles. */
  private readonly others = new Map<string, NoteOrigin[]>();

  constructor(
    private readonly vaultPath: string,
    private readonly files: readonly string[],
    /** What the file of a note with that title is called. */
    private readonly toFileName: (title: string) => string,
    private readonly notes: Pick<NoteDAO, 'listOrigins' | 'findById'>,
  ) {
    for (const note of notes.listOrigins()) {
      const key = toTitleKey(note.title);
      const sameTitle = this.others.get(key) ?? [];
      if (sameTitle.push(note) === 1) this.others.set(key, sameTitle);
    }
    this.isVault = findVault(vaultPath) !== undefined;
    this.names = new Set(files.map(keyOf));
    this.repeatedNames = findRepeated(files.map(keyOf));
  }

  /** Days and meetings often begin with the same heading, and templates leave the same title among the properties. */
  async compareTexts(readFile: (file: string) => Promise<string>): Promise<void> {
    if (!this.files.some((file) => this.isTitledInside(file))) return;
    const titles: string[] = [];
    for (const { content: text } of readAhead(this.files, readFile)) {
      const { frontMatter, content } = parseFrontMatter(await text.catch(() => '')); // Told when it is imported.
      const heading = toTitle(/^#[ \t]+(\S.*)$/m.exec(await readHtmlBlocks(content))?.[1]);
      titles.push(...new Set([readTitle(frontMatter?.title), heading].map(toTitleKey)));
    }
    this.repeatedTitles = findRepeated(titles);
  }

  /**
   * In a vault, users know their notes by the files: a title among the properties can be one that the template wrote. The
   * names of other folders can be such as nobody ever saw.
   */
  async getTitle(file: string, frontMatter: FrontMatter | null, text: string): Promise<string> {
    const property = readTitle(frontMatter?.title);
    if (property && isOwnExport(frontMatter)) {
      const isTitle = isWrittenFirst(frontMatter) && this.isNamedAfter(property, file);
      if (isTitle || isNamedUntitled(file)) return property;
    }
    if (this.isTitledInside(file)) {
      const titles = [property, await findTitle(text)];
      const title = titles.find((found) => found && this.isFree(found, file));
      if (title) return title;
    }
    const name = nameOf(file);
    // A title can hold what no file name can.
    if (!this.repeatedNames.has(keyOf(file))) return this.toFileName(property) === name ? property : name;
    return this.toPlace(file);
  }

  /**
   * A link to one of these notes must not open another that was here before, nor the other way round. As many folders as it
   * takes keep them apart. A note that comes once more keeps its title: `created` tells one that the program has exported.
   */
  keepApart(title: string, file: string, { created, text }: ArrivingText): string {
    const isSame = (note: NoteOrigin) =>
      note.file === file ||
      note.created_at === created ||
      (text !== '' && this.notes.findById(note.id)?.content === text);
    const isTaken = (wanted: string) => {
      const sameTitle = this.others.get(toTitleKey(wanted));
      return sameTitle !== undefined && !sameTitle.some(isSame);
    };
    let folder = title === this.toPlace(file) ? this.vaultPath : path.dirname(file);
    let apart = title;
    for (; isTaken(apart) && path.basename(folder); folder = path.dirname(folder)) {
      apart = `${path.basename(folder).normalize('NFC')}/${apart}`;
    }
    return apart;
  }

  private toPlace(file: string): string {
    const folder = path.relative(this.vaultPath, path.dirname(file)).normalize('NFC');
    return [...folder.split(path.sep), nameOf(file)].filter(Boolean).join('/');
  }

  /** A vault can call new notes by the minute, which says as little to people. */
  private isTitledInside(file: string): boolean {
    return !this.isVault || /^\d{12,}$/.test(onlyLetters(nameOf(file)));
  }

  /** The program numbers files of one title. One that its user has renamed since goes by the new name. */
  private isNamedAfter(title: string, file: string): boolean {
    const name = nameOf(file);
    const wanted = onlyLetters(this.toFileName(title));
    const first = name.replace(/-\d+$/, '');
    const isNumbered = wanted === onlyLetters(first) && this.names.has(toTitleKey(first));
    return isNumbered || wanted === onlyLetters(name);
  }

  private isFree(title: string, file: string): boolean {
    const key = toTitleKey(title);
    return !this.repeatedTitles.has(key) && (key === keyOf(file) || !this.names.has(key));
  }
}

/** An export begins with the note's title. One that its user has among the properties follows the program's own fields. */
function isWrittenFirst(frontMatter: FrontMatter | null): boolean {
  const names = Object.keys(frontMatter ?? {});
  return names.indexOf('title') < names.indexOf('type');
}

/** A Mac takes the letters of names apart. Whoever types one has them whole. */
export function nameOf(file: string): string {
  return stemOf(file).normalize('NFC');
}

/** Former exports have other signs in the place of those that no file name can hold. */
function onlyLetters(name: string): string {
  return name.normalize('NFC').replace(/[^\p{L}\p{M}\p{N}]+/gu, '');
}

function keyOf(file: string): string {
  return toTitleKey(nameOf(file));
}

function findRepeated(names: readonly string[]): ReadonlySet<string> {
  const known = new Set<string>();
  return new Set(names.filter((name) => known.size === known.add(name).size));
}
