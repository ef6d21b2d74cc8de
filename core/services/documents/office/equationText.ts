import { separateFractions, writeFraction } from '../../../../common/markdown/fractions';
import { readReading } from '../textUtils';
import { group } from './formulaText';

/** Parts in brackets that hold no others, behind what draws them, such as `\f(1,2)` or `\b\lc\[\rc\](x)`. */
const INNERMOST = /(?:\\([a-z])((?:\s*\\(?:[lrb]c\\?.|[a-z]{2}-?\d*))*)\s*)?\(([^()]*)\)/gi;
/** Stand for those that have been read, or were escaped. No text may contain them, says Unicode. */
const SIGNS = new Map([
  ['(', '\ufdd7'],
  [')', '\ufdd8'],
  [',', '\ufdd9'],
  [';', '\ufdda'],
]);
const ROOTS = new Map([
  ['3', '∛'],
  ['4', '∜'],
  ['n', 'ⁿ√'],
]);
const CIRCLED = { first: 0x2460, count: 20 } as const;

/** A formula of older Word files in one line: a field that draws it, such as `eq \f(1,2)`, or a word with its reading. */
export function equationText(instruction: string): string {
  let text = readReading(instruction)
    .replace(/^\s*eq\s+/i, '')
    .replace(/\\([(),;])/g, (_sign, sign: string) => hold(sign));
  for (let former = ''; former !== text; ) {
    former = text;
    text = text.replace(INNERMOST, (_whole, name: string | undefined, looks: string, inner: string) =>
      hold(name ? write(name.toLowerCase(), looks, inner.split(/[,;]/)) : `(${inner})`),
    );
  }
  for (const [sign, held] of SIGNS) text = text.replaceAll(held, sign);
  return separateFractions(text).trim();
}

function hold(text: string): string {
  return text.replace(/[(),;]/g, (sign) => SIGNS.get(sign) ?? sign);
}

function write(name: string, looks: string, parts: readonly string[]): string {
  const [first = '', second] = parts;
  switch (name) {
    case 'f':
      return writeFraction(group(first), group(second ?? ''));
    case 'r':
      return second === undefined
        ? `√${group(first)}`
        : `${ROOTS.get(first) ?? `(${first})√`}${group(second)}`;
    case 's':
      return (/\\do/i.test(looks) ? '_' : '^') + group(first);
    case 'o':
      return /\\ac/i.test(looks) && second ? enclosed(second) : parts.join('');
    case 'b':
      return bracket(looks, 'l', '(') + parts.join(',') + bracket(looks, 'r', ')');
    case 'a':
      return parts.join('; ');
    case 'i':
      return `∫_${group(first)}^${group(second ?? '')} ${parts.slice(2).join('')}`;
    default:
      return parts.join(',');
  }
}

/** A sign in a circle or a box. */
function enclosed(sign: string): string {
  const number = /^\d+$/.test(sign) ? Number(sign) : 0;
  return number >= 1 && number <= CIRCLED.count
    ? String.fromCodePoint(CIRCLED.first + number - 1)
    : `（${sign}）`;
}

function bracket(looks: string, side: 'l' | 'r', usual: string): string {
  const [, sign] = new RegExp(`\\\\[${side}b]c\\\\?(.)`, 'i').exec(looks) ?? [];
  return sign === undefined ? usual : sign.trim();
}
