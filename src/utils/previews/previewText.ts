import {
  hideEscapedCharacters,
  hideSigns,
  showEscapedCharacters,
} from '../../../common/markdown/escapedCharacters';
import { removeTags } from '../../../common/markdown/htmlTags';
import { scanInlineMath } from '../../../common/markdown/inlineMath';
import { removeMarks } from '../../../common/markdown/shownWords';
import { isDocument } from '../../../common/markdown/storedFiles';
import { replaceWikiLinks } from '../../../common/markdown/wikiLinks';
import { replaceMarkdownBlocks } from './markdownBlocks';
import { replaceMarkdownLinks } from './markdownLinks';

const VOICE = '【语音】';
const PICTURE = '【图片】';

const RECORDING = /^(?:app:\/\/)?audio\/|\.(?:m4a|mp3|wav|ogg|aac|opus|flac|webm)(?:\?.*)?$/is;

const ENTITIES: Readonly<Record<string, string>> = {
  '&nbsp;': ' ',
  '&#9;': ' ',
  '&amp;': '&',
  '&lt;': '<',
  '&gt;': '>',
  '&quot;': '"',
  '&#39;': "'",
};

/** Behind the words of a line. */
const LINE_BREAK = /\\(?=\r?\n)/g;
const INLINE_CODE = /`([^`\n]+)`/g;
/** Before a digit the second mark belongs to an amount: "$50-$60". */
const INLINE_MATH = /\$([^\s$][^$\n]*?[^\s$])\$(?!\d)/g;

/**
 * One line of plain text for a Markdown document of any size. The order of the steps counts, and each must stay linear:
 * a search that starts anew at every unclosed mark would freeze the page on a long note.
 */
export function stripMarkdownToPreviewText(markdown: string | null | undefined): string {
  if (!markdown) return '';
  const text = replaceMarkdownBlocks(hideEscapedCharacters(markdown).replace(LINE_BREAK, '')).replace(
    INLINE_CODE,
    (_span, code: string) => hideSigns(code),
  );
  return showEscapedCharacters(toOneLine(replaceInlineMarks(replaceEmbedsAndTags(text))));
}

/** Whether a note holds a single recording or picture and nothing else. */
export function isMediaOnlyPreview(preview: string): boolean {
  const text = preview.trim();
  return text === VOICE || text === PICTURE;
}

function replaceEmbedsAndTags(text: string): string {
  const withoutEmbeds = replaceMarkdownLinks(text, '![', (label, target) => {
    if (isDocument(target)) return label || '【附件】';
    return RECORDING.test(target) ? VOICE : PICTURE;
  });
  const withoutTags = removeTags(withoutEmbeds)
    // After the tags: an escaped one is text.
    .replace(/&(?:nbsp|amp|lt|gt|quot|#9|#39);/g, (entity) => ENTITIES[entity] ?? entity);
  return replaceMarkdownLinks(withoutTags, '[', (label) => label);
}

function replaceInlineMarks(text: string): string {
  const withoutEmbeds = text.replaceAll('![[', '[[');
  const withoutLinks = replaceWikiLinks(withoutEmbeds, (inner) => hideSigns(nameWikiLink(inner)));
  return removeMarks(withoutLinks).replace(INLINE_MATH, showFormula);
}

/** The addresses of cells are none. */
function showFormula(found: string, latex: string, position: number, text: string): string {
  return scanInlineMath(text, position) ? latex : found;
}

/**
 * The alias, or the title without its section. In a table the bar between them is escaped. Nobody knows the titles here, but
 * signs beside blanks belong to one, as in "C# 入门" and "如何选电脑 | 知乎".
 */
function nameWikiLink(inner: string): string {
  const [link = '', alias] = showEscapedCharacters(inner).split(/(?<!\s)\|(?!\s)/);
  return alias || link.replace(/(?<!\s)#(?=[\p{L}\p{N}]).*$/su, '') || `[[${inner}]]`;
}

function toOneLine(text: string): string {
  return text.trim().replace(/\s{2,}|\n/g, (space) => (space.includes('\n') ? ' ' : space));
}
