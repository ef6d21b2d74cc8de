import path from 'node:path';
import type { NewNote } from '../../../../../common/types/notes/note';
import { stemOf } from '../../../../utils/files/filePaths';
import { getFileTimes } from '../../../../utils/files/fileTimes';
import { readTime } from '../../../../utils/time/timeText';
import type { FrontMatter, FrontMatterValue } from './frontMatter';

const HEADING = /^#[ \t]+(\S.*)/m;
const INLINE_TAG = /(?<=#)[\w\u4e00-\u9fa5-]+/g;

export function extractTitle(frontMatter: FrontMatter | null, text: string, filePath: string): string {
  return readTitle(frontMatter?.title) || HEADING.exec(text)?.[1]?.trim() || stemOf(filePath);
}

/** A title such as "[draft] Plan [2]" only looks like a list. */
function readTitle(title: FrontMatterValue = ''): string {
  if (typeof title === 'string') return title;
  return title.some(Boolean) ? `[${title.join(', ')}]` : '';
}

export function extractTags(frontMatter: FrontMatter | null, text: string): string[] {
  const listed = [frontMatter?.tags ?? []].flat().map((tag) => tag.replace(/^#/, ''));
  return [...new Set([...listed, ...(text.match(INLINE_TAG) ?? [])])].filter(Boolean);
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
