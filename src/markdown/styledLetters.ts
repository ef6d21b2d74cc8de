/** Where a style's letters begin among the mathematical letters of Unicode. Not every style has Greek ones, or digits. */
interface Alphabet {
  readonly latin: number;
  readonly greek?: number;
  readonly digits?: number;
}

const ALPHABETS = new Map<string, Alphabet>([
  ['bold', { latin: 0x1d400, greek: 0x1d6a8, digits: 0x1d7ce }],
  ['italic', { latin: 0x1d434, greek: 0x1d6e2 }],
  ['bold-italic', { latin: 0x1d468, greek: 0x1d71c, digits: 0x1d7ce }],
  ['script', { latin: 0x1d49c }],
  ['fraktur', { latin: 0x1d504 }],
  ['double-struck', { latin: 0x1d538, digits: 0x1d7d8 }],
  ['sans-serif', { latin: 0x1d5a0, digits: 0x1d7e2 }],
  ['bold-sans-serif', { latin: 0x1d5d4, greek: 0x1d756, digits: 0x1d7ec }],
  ['sans-serif-italic', { latin: 0x1d608, digits: 0x1d7e2 }],
  ['sans-serif-bold-italic', { latin: 0x1d63c, greek: 0x1d790, digits: 0x1d7ec }],
  ['monospace', { latin: 0x1d670, digits: 0x1d7f6 }],
]);

const ORDER = {
  latin: 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz',
  greek: 'ΑΒΓΔΕΖΗΘΙΚΛΜΝΞΟΠΡϴΣΤΥΦΧΨΩ∇αβγδεζηθικλμνξοπρςστυφχψω∂ϵϑϰϕϱϖ',
  digits: '0123456789',
} as const;

/** Unicode had these before the others, and left their places in the alphabets empty. */
const OLDER_LETTERS = new Map([
  ['italic', 'ℎ'],
  ['script', 'ℬℰℱℋℐℒℳℛℯℊℴ'],
  ['fraktur', 'ℭℌℑℜℨ'],
  ['double-struck', 'ℂℍℕℙℚℝℤ'],
]);

const STYLED_TEXT = /(<m(?:i|n|o|text)\b[^<>]* mathvariant="([a-z-]+)"[^<>]*>)([^<]*)/g;
const ENTITY_OR_CHARACTER = /&#?\w+;|./gu;

/** Chromium ignores `mathvariant`, so each letter in such a style becomes the character that has the style in itself. */
export function writeStyledLetters(mathml: string): string {
  return mathml.replace(
    STYLED_TEXT,
    (_element, tag: string, style: string, text: string) =>
      tag + text.replace(ENTITY_OR_CHARACTER, (letter) => toStyledLetter(letter, style)),
  );
}

function toStyledLetter(letter: string, style: string): string {
  const older = [...(OLDER_LETTERS.get(style) ?? '')].find((other) => other.normalize('NFKC') === letter);
  if (older) return older;
  for (const kind of ['latin', 'greek', 'digits'] as const) {
    const first = ALPHABETS.get(style)?.[kind];
    const position = ORDER[kind].indexOf(letter);
    if (first !== undefined && position >= 0) return String.fromCodePoint(first + position);
  }
  return letter;
}
