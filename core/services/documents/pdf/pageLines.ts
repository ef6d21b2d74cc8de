import { raisedText } from '../../../../common/markdown/raisedText';
import { showSigns } from '../textUtils';
import { joinBelowAccent } from './accents';
import { leftToRight } from './leftToRight';
import { isRaised, raisedInPlace } from './raisedPieces';
import { isNumber } from './tables/isNumber';
import { CJK, isWritten, type Place, placeOf, type TextPiece } from './textPiece';

/** A number, a letter or a short unit. Behind a word, a raised number is the mark of a note. */
const BEFORE_POWER = /(?:\d|\)|(?<![a-zα-ωµ])[a-zα-ωµ]{1,2})$/i;

const WIDE = '[，。、；：？！（）《》“”‘’]';
const STRETCHED = new RegExp(`(?<!\\S)(?:${CJK.source} ){3,}${CJK.source}(?!\\S)`);
const BETWEEN_SIGNS = new RegExp(`(?<=${CJK.source}|${WIDE}) (?=${CJK.source}|${WIDE})`, 'g');

/** In heights of the text. */
const LEAST_BETWEEN_CELLS = 1.5;

/** The dots that lead to the page's number in a table of contents. */
const LEADERS = /(?:[.．·…] ?){5}[\divxlc]+$/i;

/** A dot, a number or a letter that stands alone before the words of an item. A word processor draws hollow dots as "o". */
const MARKER =
  /^(?:[^\p{L}\p{N}]|o|\(?(?:\d{1,3}|[a-z]|[ivx]+)[.)、]|\d{1,2}(?:\.\d{1,2})+\.?|\[\d{1,3}\])$/iu;

/** It begins where its first piece does, and is as high as its highest. */
export interface Line extends Place {
  readonly text: string;
  /** Its parts stand as far from each other as the cells of a table, or dots fill the place between them. */
  readonly hasCells: boolean;
  /** Whether the file itself tells that a paragraph begins here. */
  readonly startsBlock?: boolean;
  /** Whether it tells that one goes on. */
  readonly goesOn?: boolean;
  /** Of an item: where the words behind its marker begin. */
  readonly wordsX?: number;
  /** Of a line of code, which stands in a font of one width. */
  readonly letterWidth?: number;
  readonly pieces: readonly TextPiece[];
}

/** Puts the pieces of a page together by their baselines. */
export function pageLines(pieces: readonly TextPiece[]): Line[] {
  const written = normalizeRadicals(pieces);
  return groupByBaseline(raisedInPlace(written)).flatMap((group) => joinPieces(leftToRight(group)) ?? []);
}

function groupByBaseline(pieces: readonly TextPiece[]): TextPiece[][] {
  const groups: TextPiece[][] = [];
  let line: Place | undefined;
  let endX = Number.NaN;
  for (const piece of pieces) {
    const place = placeOf(piece);
    if (!line || !(Math.abs(line.y - place.y) <= place.height / 2 || isRaised(place, line))) {
      line = place;
      groups.push([]);
    }
    groups.at(-1)?.push(piece);
    // The extractor takes the way back from a raised piece for the end of a line, and so the change from slanted letters.
    const isNear = place.x - endX > -0.1 && place.x - endX < place.height / 2;
    const goesOn = isRaised(place, line) || (piece.str === '' && isNear);
    if (piece.hasEOL && !goesOn) line = undefined;
    endX = place.endX;
  }
  return groups;
}

/** Null when they hold no text. */
export function joinPieces(pieces: readonly TextPiece[]): Line | null {
  const places = pieces.map(placeOf);
  const [first] = places;
  if (!first) return null;
  const highest = places.reduce((one, other) => (other.height > one.height ? other : one));
  let { endX } = first;
  let endOfWords = Number.POSITIVE_INFINITY;
  let hasCells = false;
  let wordsX: number | undefined;
  let text = '';
  for (const [index, place] of places.entries()) {
    const str = closeUp(pieces[index]?.str ?? '');
    // Before another number, 21.9 is a cell.
    const isBehindMarker = MARKER.test(text.trim()) && /^\S/.test(str) && !isNumber(str);
    if (str === '') continue;
    // Before slanted letters, the extractor reports no space.
    const leastGap = pieces[index - 1]?.str === '' ? place.height / 10 : place.height / 4;
    if (place.x - endX > leastGap) text += ' ';
    if (isRaised(place, highest) && BEFORE_POWER.test(text)) text += raisedText(str);
    else text = endX - place.x > place.height / 10 ? joinBelowAccent(text, str) : text + str;
    endX = place.endX;
    if (str.trim() === '') continue;
    if (isBehindMarker) wordsX = place.x;
    else hasCells ||= place.x - endOfWords > highest.height * LEAST_BETWEEN_CELLS;
    endOfWords = endX;
  }
  text = showSigns(text.replace(/\s+/g, ' ').trim());
  hasCells ||= LEADERS.test(text);
  const letterWidth = findLetterWidth(pieces);
  const { startsBlock, goesOn } = pieces.find(isWritten) ?? {};
  if (!text) return null;
  const height = highest.height;
  return { ...first, endX, height, text, hasCells, startsBlock, goesOn, wordsX, letterWidth, pieces };
}

/** Remarks in Chinese need another font. */
function findLetterWidth(pieces: readonly TextPiece[]): number | undefined {
  const [first, ...others] = pieces.filter(isWritten);
  const isCode = first?.isFixed && others.every(({ isFixed, str }) => isFixed || CJK.test(str));
  // The font of bullets can have one width, too. The lines of a drawn tree are no bullets.
  const isBullet = others.length > 0 && !/[!-~\u2500-\u257f]/.test(first?.str ?? '');
  if (isBullet && !others.some(({ isFixed }) => isFixed)) return undefined;
  return isCode ? (first.width ?? 0) / first.str.length : undefined;
}

/** The extractor finds blanks between the letters of a line that is stretched to the width of its column. */
function closeUp(text: string): string {
  return STRETCHED.test(text) ? text.replace(BETWEEN_SIGNS, '') : text;
}

/**
 * Dashes and signs that look like the usual ones, radicals of which Unicode names no ideograph, and a rare ideograph for a
 * usual one. A browser saves them in any Chinese page. The first is the dot of lists in papers whose fonts are drawn as
 * pictures.
 */
const [RADICALS, IDEOGRAPHS] = [
  '\u0088\u2012\u2015\u2329\u232a\u301c\u2e85\u2e89\u2e8e\u2e90\u2e92\u2e93\u2e95\u2e96\u2e98\u2e99\u2ea0\u2ea1\u2ea3\u2ea6\u2ea8\u2ead\u2eb0\u2eba\u2ebe\u2ec1\u2ec2\u2ec4\u2ec5\u2ec6\u2ec8\u2ec9\u2ecb\u2ecc\u2ed0\u2ed1\u2ed3\u2ed4\u2ed6\u2ed8\u2ed9\u2eda\u2edb\u2edc\u2edd\u2ee0\u2ee2\u2ee3\u2ee4\u2ee5\u2ee6\u2ee7\u2ee8\u2ee9\u2eea\u2eec\u2eee\u2ef0\u3b35',
  '•–—〈〉～亻刂兀尢巳幺彐忄扌攵民氵灬丬犭礻纟肀艹虎衤西见角讠贝车辶钅長长门阝青韦页风飞食饣马骨鬼鱼鸟卤麦黄黾齐齿龙胶',
];

/** In any longer traditional text, and in no simplified one. The radical of doors stands for another ideograph there. */
const TRADITIONAL = /[個們來時會說對國學為與這務業]/;

/** Some fonts give a radical for the ideograph that looks the same, and no search would find it. */
function normalizeRadicals(pieces: readonly TextPiece[]): TextPiece[] {
  const door = pieces.some(({ str }) => TRADITIONAL.test(str)) ? '戶' : '户';
  const toIdeograph = (radical: string) =>
    radical === '\u2f3e' ? door : (IDEOGRAPHS[RADICALS.indexOf(radical)] ?? radical.normalize('NFKC'));
  return pieces.map((piece) => ({
    ...piece,
    str: piece.str.replace(/[\u0088\u2012\u2015\u2329\u232a\u301c\u2e80-\u2fdf\u3b35]/g, toIdeograph),
  }));
}
