/** An amount, a share, a date or a time, also with its unit. */
export function isNumber(text: string): boolean {
  const signs = text.replace(/\s/g, '');
  const digits = signs.replace(/\D/g, '');
  return digits !== '' && digits.length * 2 >= signs.length;
}
