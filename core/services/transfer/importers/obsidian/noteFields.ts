import path from 'node:path';
import { WIKI_LINK } from '../../../../../common/markdown/wikiLinks';
import { parseTags } from '../../../../../common/parseTags';
import { type NewNote, NOTE_TYPES } from '../../../../../common/types/notes/note';
import { getFileTimes } from '../../../../utils/files/fileTimes';
import { linkTarget } from '../../../../utils/linkTarget';
import { markStoredTime } from '../../../../utils/time/storedTime';
import { onWritersClock, readTime } from '../../../../utils/time/timeText';
import { isNamedUntitled } from '../../exporters/obsidian/untitledNote';
import { findOutsideCode } from '../../outsideCode';
import type { FrontMatter, FrontMatterValue } from './frontMatter';

const NAME = String.raw`[\p{L}\p{M}\p{N}\p{Extended_Pictographic}\p{Emoji_Modifier}\u200d_-]+`;
/** Web addresses, links and HTML: "#" begins a section or a colour there. */
const NO_TAG = String.raw`:\/\/[^\s<>\u3000-\u303f\uff00-\uffef]+|${WIKI_LINK}|\[[^[\]]*\]\(${linkTarget()}\)|<[a-z/!][^<>]*>`;
/** None begins in "2#楼" and "C#" or with the picture "#️⃣", and digits alone are none, as in "PR #345". */
const SIGN = String.raw`(?<![:&\w])#(?!\ufe0f|\d+(?![\p{L}\p{M}\p{N}_/-]))`;
/** The name of a tag, which may be one below another ("work/plan"), is the first group. */
const INLINE_TAG = new RegExp(`${NO_TAG}|${SIGN}(${NAME}(?:/${NAME})*)`, 'giu');

/** A title such as "[draft] Plan [2]" only looks like a list. */
export function readTitle(title: FrontMatterValue = ''): string {
  if (typeof title === 'string') return title;
  return title.some(Boolean) ? `[${title.join(', ')}]` : '';
}

export async function extractTags(frontMatter: FrontMatter | null, text: string): Promise<string[]> {
  const listed = Object.entries(frontMatter ?? {})
    .filter(([name]) => isTagField(name))
    .flatMap(([, value]) =>
      typeof value === 'string' ? value.split(/[\s,，、]+/) : value.flatMap(parseTags),
    )
    .map((tag) => tag.replace(/^#/, ''));
  const findTags = (piece: string) => [...piece.matchAll(INLINE_TAG)].flatMap(([, tag]) => tag ?? []);
  // Most notes hold no tag, and telling code from text takes a while.
  const inText = findTags(text).length > 0 ? await findOutsideCode(text, findTags) : [];
  return [...new Set([...listed, ...inText])].filter(Boolean);
}

export function isTagField(name: string): boolean {
  return /^tags?$/i.test(name);
}

/** The first folder below the vault. */
export function extractCategory(filePath: string, vaultPath: string): string {
  const [folder = ''] = path.relative(vaultPath, path.dirname(filePath)).split(path.sep);
  return folder.normalize('NFC') || 'default';
}

export async function extractTimes(
  frontMatter: FrontMatter | null,
  filePath: string,
): Promise<Pick<NewNote, 'created_at' | 'updated_at'>> {
  // The program writes times as it stores them: in UTC, without saying so.
  const mark = (value?: FrontMatterValue) => (isOwnExport(frontMatter) ? markStoredTime(value) : value);
  const created = readFieldTime(mark(frontMatter?.created || frontMatter?.date));
  const updated = readFieldTime(mark(frontMatter?.updated || frontMatter?.modified));
  const ofFile = created && updated ? undefined : await getFileTimes(filePath);
  return {
    created_at: created ?? findFirst(ofFile?.created_at, updated),
    updated_at: updated ?? ofFile?.updated_at,
  };
}

/** A file can have been copied long after its note was changed. */
function findFirst(...times: readonly (string | undefined)[]): string | undefined {
  const known = times.filter((time) => time !== undefined);
  return known.toSorted((a, b) => readTime(a).getTime() - readTime(b).getTime())[0];
}

export function readFieldTime(value: FrontMatterValue | undefined): string | undefined {
  return typeof value === 'string' && !Number.isNaN(readTime(value).getTime())
    ? onWritersClock(value)
    : undefined;
}

/** A note that had no title when it was exported. Its file's name is none: users have never seen it. */
export function isUntitledExport(frontMatter: FrontMatter | null, filePath: string): boolean {
  return isOwnExport(frontMatter) && !readTitle(frontMatter?.title) && isNamedUntitled(filePath);
}

/** Only the program says what type a note has. */
export function isOwnExport(frontMatter: FrontMatter | null): boolean {
  return NOTE_TYPES.some((type) => type === frontMatter?.type);
}
