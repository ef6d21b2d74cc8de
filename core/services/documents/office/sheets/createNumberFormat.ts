/** A number or a day as a spreadsheet shows it. Undefined for a format that nobody understands. */
export type NumberFormat = (value: number, pattern: string) => string | undefined;

/** What is quoted, in brackets or escaped means itself, and behind "_" or "*" a sign isn't shown. */
const PARTS = /"[^"]*"|\[[^\]]*\]|[\\_*].|!(.)|(a{3,4})|上午\/下午/gis;
const REGION = /^\[\$([^\]-]*)/;
const CHINESE = /\[\$-0?804|(?<!a)a{3,4}(?!a)|上午/i;

/** Of a region only the names of days count: the separators of numbers are those of whoever reads. */
export async function createNumberFormat(): Promise<NumberFormat> {
  const { format } = await import('numfmt');
  return (value, pattern) => {
    const locale = CHINESE.test(pattern.replace(/"[^"]*"/g, '')) ? 'zh-CN' : 'en-US';
    const weekday = () => format('aaaa', value, { locale });
    const known = pattern.replace(PARTS, (part, sign?: string, days?: string) => {
      if (sign) return `\\${sign}`;
      if (days) return `"${days.length === 3 ? weekday().slice(-1) : weekday()}"`;
      if (part === '上午/下午') return 'AM/PM';
      const currency = REGION.exec(part)?.[1];
      return currency === undefined ? part : currency && `"${currency}"`;
    });
    try {
      return format(known, value, { locale });
    } catch {
      return undefined;
    }
  };
}
