import { joinFrontMatter, listFields, saysNothing, splitFrontMatter } from '../../frontMatterBlock';
import type { FrontMatter } from './frontMatter';
import { isOwnExport, isTagField, readFieldTime, readTitle } from './noteFields';

/** What the note is called and where it goes, if that is decided. */
interface ChosenFields {
  readonly title?: string;
  readonly category?: string;
}

/** The text, with those of its properties that say more than a note's title, tags and times. */
export function keepProperties(
  text: string,
  frontMatter: FrontMatter | null,
  chosen: ChosenFields = {},
): string {
  const split = splitFrontMatter(text);
  if (!split) return text;
  const others = listFields(split.block).filter(({ name }) => !isTakenOver(name, frontMatter, chosen));
  return joinFrontMatter(others.every(saysNothing) ? [] : others, split.rest);
}

function isTakenOver(name: string, frontMatter: FrontMatter | null, chosen: ChosenFields): boolean {
  if (isTagField(name)) return true;
  const value = frontMatter?.[name];
  switch (name) {
    case 'title':
      return readTitle(value) !== '' && readTitle(value) === (chosen.title ?? readTitle(value));
    case 'created':
    case 'date':
    case 'updated':
    case 'modified':
      return readFieldTime(value) !== undefined;
    case 'category':
      return value === (chosen.category ?? '');
    case 'type':
      return isOwnExport(frontMatter);
    default:
      return false;
  }
}
