/** A column as `plainBlanks` shows it, where the text that is looked for has any. To read thousands of titles so takes a while. */
export function plainBlanksSql(column: string, wanted: string): string {
  const text = `ifnull(${column}, '')`;
  return wanted.includes(' ') ? `replace(replace(${text}, char(160), ' '), char(12288), ' ')` : text;
}
