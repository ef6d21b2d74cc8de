import { BARE_ADDRESS } from './bareAddresses';
import { CloserFinder } from './CloserFinder';
import { isSurelyColor, TEXT_COLOR } from './colors';
import { isUnderline } from './isUnderline';

/** What words look like between two marks that only this program's notes know. Nothing else counts among these words. */
export interface Look {
  /** Its group is the colour. */
  readonly opener: RegExp;
  readonly closer: RegExp;
  /** Whether the signs around the words, which go from `start` to `end`, are marks. */
  readonly isMeant?: (text: string, start: number, end: number) => boolean;
}

/** In this order they are taken away: the colour of a highlight could open a coloured text. */
export const LOOK_NAMES = ['highlight', 'color', 'shortColor', 'underline'] as const;
export type LookName = (typeof LOOK_NAMES)[number];

/** Whoever shows, lists or exports a note goes by these. */
export const LOOKS: Readonly<Record<LookName, Look>> = {
  /** `{red}text{/}` or `{color:red}text{/color}`. Either closer ends either opener. */
  color: { opener: new RegExp(String.raw`\{(?:color:)?(${TEXT_COLOR})\}`, 'y'), closer: /\{\/(?:color)?\}/g },
  /** `@red{text}` */
  shortColor: { opener: new RegExp(String.raw`@(${TEXT_COLOR})\{`, 'y'), closer: /\}/g },
  /** `=={red}text==` */
  highlight: { opener: /==\{([a-z\d#]+)\}/iy, closer: /==/g },
  /** `++text++` */
  underline: { opener: /\+\+/y, closer: /\+\+/g, isMeant: isUnderline },
};

interface DressedWords {
  readonly words: string;
  readonly color: string;
  /** Behind the closing mark. */
  readonly end: number;
}

/** Finds the words of one look in a text. */
export class LookReader {
  private readonly closers: CloserFinder;

  constructor(
    private readonly text: string,
    private readonly look: Look,
  ) {
    this.closers = new CloserFinder(text, look.closer);
  }

  /** Those whose mark begins at the position, if they end within the limit. */
  read(position: number, limit = this.text.length): DressedWords | undefined {
    const { text, look } = this;
    look.opener.lastIndex = position;
    const [opener, color = ''] = look.opener.exec(text) ?? [];
    if (!opener) return undefined;
    const start = position + opener.length;
    const closer = this.closers.find(start);
    if (!closer || closer.index === start) return undefined;
    const end = closer.index + closer[0].length;
    if (end > limit || look.isMeant?.(text, start, closer.index) === false) return undefined;
    return { words: text.slice(start, closer.index), color, end };
  }
}

/** Escaped signs, links to notes, and addresses: no sign in them is a mark. */
const WITHOUT_MARKS = [
  String.raw`\\[!-\/:-@[-\x60\{-~]`,
  String.raw`\[\[[^[\]\n]*\]\]`,
  String.raw`\]\((?:<[^<>\n]*>|[^\s()]|\([^\s()]*\))*\)`,
  BARE_ADDRESS.source,
].join('|');

/** No mark reaches out of the text of a link. */
const LEAVES_LINK = /^[^[]{0,2000}\](?:\(|\])/;

/**
 * Puts others in the place of the words that have one of the looks, and of their marks. Code must be hidden. Where `write` answers nothing,
 * they stay.
 */
export function replaceLooks(
  text: string,
  names: readonly LookName[],
  write: (name: LookName, words: string, color: string, before: string) => string | undefined,
): string {
  const used = names.filter((name) => text.search(LOOKS[name].closer) >= 0);
  if (used.length === 0) return text;
  const readers = used.map((name) => ({ name, reader: new LookReader(text, LOOKS[name]) }));
  const openers = used.map((name) => LOOKS[name].opener.source).join('|');
  const places = new RegExp(`${WITHOUT_MARKS}|(?<mark>${openers})`, 'giu');
  let replaced = '';
  let done = 0;
  for (let match = places.exec(text); match; match = places.exec(text)) {
    if (match.groups?.mark === undefined) continue;
    const { index } = match;
    places.lastIndex = index + 1;
    for (const { name, reader } of readers) {
      const found = reader.read(index);
      if (!found || LEAVES_LINK.test(found.words)) continue;
      const isMeant = name !== 'shortColor' || isSurelyColor(found.color);
      const written = isMeant ? write(name, found.words, found.color, text.charAt(index - 1)) : undefined;
      if (written !== undefined) {
        replaced += text.slice(done, index) + written;
        done = found.end;
      }
      places.lastIndex = found.end;
      break;
    }
  }
  return replaced + text.slice(done);
}
