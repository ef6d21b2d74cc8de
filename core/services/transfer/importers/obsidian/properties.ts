import { joinFrontMatter, listFields, splitFrontMatter, type WrittenField } from '../../frontMatterBlock';
import type { FrontMatter } from './frontMatter';
import { isOwnExport, readFieldTime, readTitle } from './noteFields';

/** Templates leave them behind, and a comment alone was about a field that is gone. */
const SAYS_NOTHING = /^(?:#.*|[^:]*:(?:\s*(?:\[\s*\]|""|''|null|~))?\s*)$/s;

/** The text, with those of its properties that say more than a note's title, tags and times. */
export function keepProperties(text: string, frontMatter: FrontMatter | null, category = ''): string {
  const split = splitFrontMatter(text);
  if (!split) return text;
  const others = listFields(split.block).filter(({ name }) => !isTakenOver(name, frontMatter, category));
  const sayMore = ({ text: written }: WrittenField) => !SAYS_NOTHING.test(written);
  return joinFrontMatter(others.some(sayMore) ? others : [], split.rest);
}

function isTakenOver(name: string, frontMatter: FrontMatter | null, category: string): boolean {
  const value = frontMatter?.[name];
  switch (name) {
    case 'title':
      return readTitle(value) !== '';
    case 'tags':
      return true;
    case 'created':
    case 'date':
    case 'updated':
    case 'modified':
      return readFieldTime(value) !== undefined;
    case 'category':
      return value === category;
    case 'type':
      return isOwnExport(frontMatter);
    default:
      return false;
  }
}
