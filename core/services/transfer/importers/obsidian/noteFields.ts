import path from 'node:path';
import { WIKI_LINK } from '../../../../../common/markdown/wikiLinks';
import type { NewNote } from '../../../../../common/types/notes/note';
import { stemOf } from '../../../../utils/files/filePaths';
import { getFileTimes } from '../../../../utils/files/fileTimes';
import { linkTarget } from '../../../../utils/linkTarget';
import { readTime } from '../../../../utils/time/timeText';
import { findFirstHeading, findOutsideCode } from '../../outsideCode';
import type { FrontMatter, FrontMatterValue } from './frontMatter';

const NAME = String.raw`[\p{L}\p{M}\p{N}_-]+`;
/** Web addresses, links and HTML: "#" begins a section or a colour there. */
const NO_TAG = String.raw`:\/\/[^\s<>\u3000-\u303f\uff00-\uffef]+|${WIKI_LINK}|\[[^[\]]*\]\(${linkTarget()}\)|<[a-z/!][^<>]*>`;
/** The name of a tag, which may be one below another ("work/plan"), is the first group. */
const INLINE_TAG = new RegExp(`${NO_TAG}|(?<![:&])#(${NAME}(?:/${NAME})*)`, 'giu');

/** What a note takes over from its front matter. A block that says more stays in the text. */
const TAKEN_OVER = ['title', 'tags', 'tag', 'category', 'created', 'date', 'updated', 'modified'];

export function saysMore(frontMatter: FrontMatter | null): boolean {
  return Object.keys(frontMatter ?? {}).some(
    (key) => /^\w/.test(key) && !TAKEN_OVER.includes(key.toLowerCase()),
  );
}

export async function extractTitle(
  frontMatter: FrontMatter | null,
  text: string,
  filePath: string,
): Promise<string> {
  const title = readTitle(frontMatter?.title);
  if (title) return title;
  return (await findFirstHeading(text)) || stemOf(filePath);
}

/** A title such as "[draft] Plan [2]" only looks like a list. */
function readTitle(title: FrontMatterValue = ''): string {
  if (typeof title === 'string') return title;
  return title.some(Boolean) ? `[${title.join(', ')}]` : '';
}

export async function extractTags(frontMatter: FrontMatter | null, text: string): Promise<string[]> {
  const listed = [frontMatter?.tags ?? []].flat().map((tag) => tag.replace(/^#/, ''));
  const findTags = (piece: string) => [...piece.matchAll(INLINE_TAG)].flatMap(([, tag]) => tag ?? []);
  // Most notes hold no tag, and telling code from text takes a while.
  const inText = findTags(text).length > 0 ? await findOutsideCode(text, findTags) : [];
  return [...new Set([...listed, ...inText])].filter(Boolean);
}

/** The first folder below the vault. */
export function extractCategory(filePath: string, vaultPath: string): string {
  return path.relative(vaultPath, path.dirname(filePath)).split(path.sep)[0] || 'default';
}

export async function extractTimes(
  frontMatter: FrontMatter | null,
  filePath: string,
): Promise<Pick<NewNote, 'created_at' | 'updated_at'>> {
  const created = asTime(frontMatter?.created || frontMatter?.date);
  const updated = asTime(frontMatter?.updated || frontMatter?.modified);
  const ofFile = created && updated ? undefined : await getFileTimes(filePath);
  return { created_at: created ?? ofFile?.created_at, updated_at: updated ?? ofFile?.updated_at };
}

function asTime(value: FrontMatterValue | undefined): string | undefined {
  return typeof value === 'string' && !Number.isNaN(readTime(value).getTime()) ? value : undefined;
}
