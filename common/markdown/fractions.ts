/** Stands before each fraction until the text around it is known. In mathematics it means an unwritten plus. */
const PLUS = '\u2064';
const MIXED_NUMBER = new RegExp(`(?<=\\d)${PLUS}+(?=\\d)`, 'g');

/** A fraction in one line. */
export function writeFraction(top: string, bottom: string): string {
  return `${PLUS}${top}/${bottom}`;
}

/** Keeps a whole number apart from the fraction behind it: 2½ must not become 21/2. */
export function separateFractions(formula: string): string {
  return formula.replace(MIXED_NUMBER, ' ').replaceAll(PLUS, '');
}
