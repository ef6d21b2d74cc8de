const ACCENTS = new Map([
  ['`', '\u0300'],
  ['´', '\u0301'],
  ['ˆ', '\u0302'],
  ['˜', '\u0303'],
  ['¯', '\u0304'],
  ['˘', '\u0306'],
  ['˙', '\u0307'],
  ['¨', '\u0308'],
  ['˚', '\u030a'],
  ['˝', '\u030b'],
  ['ˇ', '\u030c'],
  ['¸', '\u0327'],
]);

/** Many papers draw the accent of a letter first, and then the letter below it. */
export function joinBelowAccent(text: string, str: string): string {
  const accent = ACCENTS.get(text.slice(-1)) ?? '';
  const letter = str.charAt(0).replace('ı', 'i').replace('ȷ', 'j');
  const whole = (letter + accent).normalize('NFC');
  return accent && whole.length === 1 ? text.slice(0, -1) + whole + str.slice(1) : text + str;
}
