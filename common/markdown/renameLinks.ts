import { type TaskChange, writeTask } from './taskLines';
import {
  createTitleLookup,
  replaceWikiLinks,
  splitWikiLink,
  toTitleKey,
  writeWikiTarget,
  writeWikiTargetInTable,
} from './wikiLinks';

export type LinkRename = TitleRename | TaskChange;

/** Links to one title are being given another. */
export interface TitleRename {
  readonly oldTitle: string;
  readonly newTitle: string;
  /** Those of other notes that begin like the old one: `[[C# 入门]]` is no link to "C" where there is a note "C# 入门". */
  readonly longerTitles?: readonly string[];
  /** By id, notes in which such a link is for another one that is still to come. */
  readonly keptIn?: readonly number[];
}

/** Writes a new title into the links of a Markdown text. Answers the very text when no link has the old one. */
export type LinkRenamer = (markdown: string) => string;

const TABLE_ROW = /^[ \t>]*\|/;

export function isKeptIn(noteId: number | string | null | undefined, change: LinkRename): boolean {
  return 'keptIn' in change && change.keptIn?.some((id) => String(id) === String(noteId)) === true;
}

/** Links match however they write the title, and keep their section and alias; what stands in code is no link. */
export function createLinkRenamer(change: LinkRename): LinkRenamer {
  if ('reference' in change) return (markdown) => writeTask(markdown, change);
  const { oldTitle, newTitle, longerTitles = [] } = change;
  const key = toTitleKey(oldTitle);
  // A text may come by twice: a link that has the new title already must not read as one to the old.
  const isTitle = createTitleLookup([oldTitle, newTitle, ...longerTitles]);
  return (markdown) => {
    if (!markdown.includes('[[')) return markdown;
    return replaceWikiLinks(markdown, (inner, index) => {
      const { target, details } = splitWikiLink(inner, isTitle);
      if (toTitleKey(target) !== key) return `[[${inner}]]`;
      const line = markdown.slice(markdown.lastIndexOf('\n', index) + 1, index);
      const write = TABLE_ROW.test(line) ? writeWikiTargetInTable : writeWikiTarget;
      return `[[${write(newTitle)}${details}]]`;
    });
  };
}
