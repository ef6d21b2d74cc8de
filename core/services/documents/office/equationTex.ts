import { holdFormula, readReading } from '../textUtils';
import { bracket, textOf } from './formulaTex';

/** What draws the parts in the brackets behind it, and how, such as `\f(` or `\b\lc\[\rc\](`. */
const DRAWING = /^\\([a-z])((?:\s*\\(?:[lrb]c\\?.|[a-z]{2}(?:\s*-?\d+)?))*)\s*\(/i;
/** What stands over a letter. */
const ACCENTS = new Map([
  ['→', 'overrightarrow'],
  ['\\^', 'hat'],
  ['-', 'overline'],
  ['－', 'overline'],
]);
const WORD = /[\p{L}\p{N}]/u;
const CIRCLED = { first: 0x2460, count: 20 } as const;
/** Each bracket could open a part in a part. */
const LONGEST = 3000;

/** A formula of older Word files: the instruction of a field that draws it, such as `eq \f(1,2)`, or a word with its reading. */
export function readEquation(instruction: string, hold = holdFormula): string {
  const reading = readReading(instruction);
  if (reading !== instruction) return reading.trim();
  const tex = equationTex(instruction.replace(/^\s*eq\s+|\\\*\s*\w+/gi, '').slice(0, LONGEST)).trim();
  // A number in a circle, or a name that is spread over a width, is a word like others.
  const words = wordsOf(tex);
  return /[\\^_{}]/.test(words) ? hold(tex) : words;
}

function wordsOf(tex: string): string {
  return tex.replace(/\\text\{([^{}]*)\}/g, '$1');
}

function equationTex(equation: string): string {
  let rest = equation;
  const take = (pattern: RegExp) => {
    const found = pattern.exec(rest);
    rest = rest.slice(found?.[0].length ?? 0);
    return found;
  };
  /** Up to the bracket that closes them. */
  function readParts(): string[] {
    const parts: string[] = [];
    let part = '';
    while (rest && !take(/^\)/)) {
      const [, name, looks = ''] = take(DRAWING) ?? [];
      if (name) part += write(name.toLowerCase(), looks.toLowerCase(), readParts());
      else if (take(/^\(/)) part += `(${readParts().join(',')})`;
      else if (take(/^[,;]/)) {
        parts.push(part);
        part = '';
      } else part += textOf(take(/^\\?([^\\(),;]+|.)/s)?.[1] ?? '');
    }
    return [...parts, part];
  }
  return readParts().join(',');
}

function write(name: string, looks: string, parts: readonly string[]): string {
  const [first = '', second = '', ...others] = parts;
  switch (name) {
    case 'f':
      return `\\frac{${first}}{${second}}`;
    case 'r':
      return parts.length > 1 ? `\\sqrt[${first}]{${second}}` : `\\sqrt{${first}}`;
    case 's':
      return `${looks.includes('\\do') ? '_' : '^'}{${first}}`;
    case 'o':
      return looks.includes('\\ac') && second ? enclosed(second) : parts.reduce(overlay, '');
    case 'b':
      return `\\left${side(looks, 'l', '(')}${parts.join(',')}\\right${side(looks, 'r', ')')}`;
    case 'a':
      return parts.length > 1 ? matrix(parts, looks) : first;
    case 'i':
      return `\\${/\\su/.test(looks) ? 'sum' : 'int'}_{${first}}^{${second}}{${others.join(',')}}`;
    case 'x':
      return `\\${looks.includes('\\to') ? 'overline' : 'boxed'}{${first}}`;
    default:
      return parts.join(',');
  }
}

/** A sign in a circle or a box. */
function enclosed(sign: string): string {
  const number = /^\d+$/.test(sign) ? Number(sign) : 0;
  return number >= 1 && number <= CIRCLED.count
    ? String.fromCodePoint(CIRCLED.first + number - 1)
    : `（${wordsOf(sign)}）`;
}

/** An accent, or the conditions above and below a part, or what is raised above what is lowered. */
function overlay(drawn: string, mark: string): string {
  const [, place, sign = ''] = /^([\^_])\{(.*)\}$/s.exec(mark) ?? [];
  if (!drawn || /^[\^_]/.test(drawn)) return drawn + mark;
  if (!wordsOf(mark).trim()) return drawn;
  if (!place) {
    return [drawn, mark].every((part) => WORD.test(wordsOf(part))) ? `^{${drawn}}_{${mark}}` : drawn + mark;
  }
  if (place === '_') return `\\underset{${sign}}{${drawn}}`;
  const accent = ACCENTS.get(sign);
  return accent ? `\\${accent}{${drawn}}` : `\\overset{${sign}}{${drawn}}`;
}

/** With as many columns as it says, of which one is usual. */
function matrix(parts: readonly string[], looks: string): string {
  const columns = Number(/\\co\s*(\d+)/.exec(looks)?.[1] ?? 1);
  const cells = parts.map((part, index) => (index === 0 ? '' : index % columns === 0 ? '\\\\' : '&') + part);
  return `\\begin{matrix}${cells.join('')}\\end{matrix}`;
}

function side(looks: string, name: 'l' | 'r', usual: string): string {
  const [, sign = usual] = new RegExp(`\\\\[${name}b]c\\\\?(.)`).exec(looks) ?? [];
  return bracket(sign.trim());
}
