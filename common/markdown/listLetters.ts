interface Part {
  getAttribute(name: string): string | null;
}

const ROMAN = [
  ['m', 1000],
  ['cm', 900],
  ['d', 500],
  ['cd', 400],
  ['c', 100],
  ['xc', 90],
  ['l', 50],
  ['xl', 40],
  ['x', 10],
  ['ix', 9],
  ['v', 5],
  ['iv', 4],
  ['i', 1],
] as const;
const STYLED = /list-style(?:-type)?:[^;]*?\b(lower|upper)-(alpha|latin|roman)/;

/**
 * Writes the numbers of a list that a page counts as "C." or "iv." Nothing for one with digits, which are all that the
 * lists of a note know, while other texts refer to the letters.
 */
export function findLetters(
  list: Part & { readonly firstElementChild: Part | null },
): ((number: number) => string) | undefined {
  const styles = [list, list.firstElementChild].map((part) => part?.getAttribute('style') ?? '').join(';');
  const [, height = '', kind = ''] = STYLED.exec(styles.toLowerCase()) ?? [];
  const type = kind ? (kind === 'roman' ? 'i' : 'a') : list.getAttribute('type');
  if (!type || !/^[ai]$/i.test(type)) return undefined;
  const write = type.toLowerCase() === 'i' ? inRoman : inLetters;
  const isUpper = height === 'upper' || type < 'a';
  return (number) => `${isUpper ? write(number).toUpperCase() : write(number)}.`;
}

export function inRoman(number: number): string {
  if (number < 1 || number > 3999) return String(number);
  let left = number;
  return ROMAN.map(([letters, value]) => {
    const count = Math.floor(left / value);
    left -= count * value;
    return letters.repeat(count);
  }).join('');
}

/** Behind "z" comes "aa", and then "bb". */
export function inLetters(number: number): string {
  if (number < 1 || number > 780) return String(number);
  return String.fromCharCode(97 + ((number - 1) % 26)).repeat(Math.ceil(number / 26));
}
