import type { MarkdownIt } from 'markdown-it';

/** As `tableBlocksToHtml` writes it. */
const MERGED_TABLE = /^<table><tbody><tr><t[dh] colspan="\d+" rowspan="\d+"/;
const CODE_TAG_OR_LINK =
  /<code>.*?<\/code>|<span data-type="math-inline".*?<\/span>|<[^>]*>|\[\[([^<>]+?)\]\]/gs;

/** Shows the wiki links of a table with merged cells. It comes as HTML, in which Markdown looks for none. */
export function mergedTableLinksPlugin(md: MarkdownIt): void {
  const { rules } = md.renderer;
  const render = rules.html_block;
  rules.html_block = (...block) => {
    const html = render?.(...block) ?? '';
    if (!MERGED_TABLE.test(html)) return html;
    return html.replace(CODE_TAG_OR_LINK, (found, link?: string) =>
      link ? md.renderInline(`[[${readText(link)}]]`) : found,
    );
  };
}

function readText(html: string): string {
  return html.replaceAll('&lt;', '<').replaceAll('&gt;', '>').replaceAll('&amp;', '&');
}
