import { attr, descendants, xmlDocument } from '../../../../utils/xml';

const BODY_START = /<(?:[\w-]+:)?body[\s>]/;
const ROOT_NAME = /<((?:[\w-]+:)?document-content)\s/;
const TABLE_START = /<(?:[\w-]+:)?table(?:\s+[\w:.-]+\s*=\s*(?:"[^"<]*"|'[^'<]*'))+/g;

/** The names of a spreadsheet's hidden sheets, which only their styles tell. */
export async function hiddenTables(content: string): Promise<string[]> {
  const outline = await xmlDocument(withoutRows(content));
  const hidingStyles = descendants(outline, 'style')
    .filter((style) => attr(descendants(style, 'table-properties')[0], 'display') === 'false')
    .map((style) => attr(style, 'name'));
  return descendants(outline, 'table')
    .filter((table) => hidingStyles.includes(attr(table, 'style-name')))
    .map((table) => attr(table, 'name') ?? '');
}

/** The styles and the empty tables: a tree of all the cells of a large workbook would not fit into memory. */
function withoutRows(content: string): string {
  const bodyStart = content.search(BODY_START);
  const root = ROOT_NAME.exec(content)?.[1];
  if (bodyStart < 0 || !root) return content;
  const tables = Array.from(content.matchAll(TABLE_START), ([start]) => `${start}/>`);
  return `${content.slice(0, bodyStart)}${tables.join('')}</${root}>`;
}
