import { changeOutsideCode } from '../../outsideCode';

const TITLE = String.raw`(?:[ \t]+(?:"(?:\\.|[^"\\\n])*"|'(?:\\.|[^'\\\n])*'))?`;
/** `[image1]: <data:…>`, with an optional title. A note at the foot is none. */
const DEFINITION = new RegExp(
  String.raw`^ {0,3}\[(?!\^)([^[\]\n]+)\]:[ \t]*(<[^<>\n]+>|[^\s<]\S*)(${TITLE})[ \t]*(?:\n|$)`,
  'gm',
);
const PICTURE = /!\[([^[\]]*)\](?:\[([^[\]\n]*)\])?(?!\()/g;
const LINKED = new RegExp(
  String.raw`(\[!\[[^[\]]*\]\((?:<[^<>\n]*>|(?:[^\s()<>]|\([^\s()]*\))*)${TITLE}\)\])\[([^[\]\n]+)\]`,
  'g',
);
/** Stands where a definition was, until the blank lines around it are one. No text may contain it, says Unicode. */
const GONE = '\ufdd0';
const GAP = new RegExp(`(?<!\\n)\\n*${GONE}[\\n${GONE}]*`, 'g');
const NAME = /\[([^[\]\n]+)\](?!\()/g;

/**
 * Some programs name the pictures of a text at its end, or put their data there, and READMEs so name their badges and what these lead
 * to. Only where they are shown are they stored. What nothing names any more goes.
 */
export async function inlineReferences(text: string): Promise<string> {
  if (!/^ {0,3}\[[^[\]\n]+\]:/m.test(text)) return text;
  return changeOutsideCode(text, (visible) => {
    const targets = new Map(
      Array.from(visible.matchAll(DEFINITION), ([, name = '', target = '', title = '']) => [
        toKey(name),
        `(${target}${title})`,
      ]),
    );
    const used = new Set<string>();
    const find = (name: string) => {
      const key = toKey(name);
      const target = targets.get(key);
      if (target) used.add(key);
      return target;
    };
    const inlined = visible
      .replace(PICTURE, (picture, label: string, name?: string) => {
        const target = find(name || label);
        return target ? `![${label}]${target}` : picture;
      })
      .replace(LINKED, (link, picture: string, name: string) => {
        const target = find(name);
        return target ? picture + target : link;
      });
    if (used.size === 0) return visible;
    const words = inlined.replace(DEFINITION, '');
    const named = new Set(Array.from(words.matchAll(NAME), ([, name = '']) => toKey(name)));
    const isIdle = (name: string) => used.has(toKey(name)) && !named.has(toKey(name));
    return inlined
      .replace(DEFINITION, (line, name: string) => (isIdle(name) ? GONE : line))
      .replace(GAP, (gap, at: number, { length }: string) => {
        const most = at + gap.length === length ? 0 : 2;
        return '\n'.repeat(Math.min(most, gap.split('\n').length - 1));
      });
  });
}

function toKey(name: string): string {
  return name.trim().toLowerCase();
}
