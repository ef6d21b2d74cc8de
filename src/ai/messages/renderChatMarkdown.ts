import MarkdownIt from 'markdown-it';
import cjkFriendly from 'markdown-it-cjk-friendly';
import { findAddressesInChinese, showWholeAddresses } from '../../../common/markdown/addressEdges';
import { footnotePlugin } from '../../../common/markdown/footnotes';
import { taskListPlugin } from '../../markdown/syntax/taskLists';

const WEB_ADDRESS = /^https?:\/\//i;

const md = new MarkdownIt({ html: false, linkify: true, breaks: true })
  .use(cjkFriendly)
  .use(taskListPlugin)
  .use(findAddressesInChinese)
  .use(footnotePlugin)
  .use(showWholeAddresses)
  .use(drawLinks)
  .use(drawReadOnly);

/** Safe HTML of what was said in a conversation. It is not the notes' dialect: `$`, `#tag` and `==` stay text. */
export function renderChatMarkdown(text: string): string {
  return md.render(text);
}

function drawLinks({ renderer, utils: { escapeHtml } }: MarkdownIt): void {
  const openLink = (address: string) => {
    if (!WEB_ADDRESS.test(address)) return '<a>';
    const target = escapeHtml(address);
    return `<a href="${target}" title="${target}" target="_blank" rel="noopener noreferrer" draggable="false">`;
  };
  renderer.rules.link_open = (tokens, index) => openLink(tokens[index]?.attrGet('href') ?? '');
  // Never fetched: a page that the model has read could have it put the text of a note into the address.
  renderer.rules.image = (tokens, index) => {
    const address = tokens[index]?.attrGet('src') ?? '';
    const label = tokens[index]?.content || (WEB_ADDRESS.test(address) ? address : '图片');
    const edge = tokens.slice(0, index).findLast(({ type }) => type.startsWith('link_'));
    const isInLink = edge?.type === 'link_open';
    return isInLink ? escapeHtml(label) : `${openLink(address)}${escapeHtml(label)}</a>`;
  };
}

function drawReadOnly({ renderer: { rules } }: MarkdownIt): void {
  const checkbox = rules.task_checkbox;
  rules.task_checkbox = (...args) => checkbox?.(...args).replace('<input', '<input disabled') ?? '';
  rules.table_open = () => '<div class="table-scroller"><table>';
  rules.table_close = () => '</table></div>';
}
