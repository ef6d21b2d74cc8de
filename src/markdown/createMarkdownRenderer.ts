import MarkdownIt, { type Token } from 'markdown-it';
import cjkFriendly from 'markdown-it-cjk-friendly';
import { findAddressesInChinese, showWholeAddresses } from '../../common/markdown/addressEdges';
import { footnotePlugin } from '../../common/markdown/footnotes';
import { showOtherTags } from '../../common/markdown/htmlTags';
import { isStoredFilePath } from '../../common/markdown/storedFiles';
import { highlightCode } from './highlightCode';
import { createLinkTargets, type LinkTargets } from './linkTargets';
import { calloutPlugin } from './syntax/callouts';
import { chineseQuotesPlugin } from './syntax/chineseQuotes';
import type { ClassOption } from './syntax/classOption';
import { colorTextPlugin } from './syntax/colorText';
import { calloutContainerPlugin } from './syntax/containers';
import { dashesPlugin } from './syntax/dashes';
import { hashtagPlugin } from './syntax/hashtags';
import { highlightPlugin } from './syntax/highlight';
import { mathPlugin } from './syntax/math';
import { mergedTableLinksPlugin } from './syntax/mergedTableLinks';
import { tabsPlugin } from './syntax/tabs';
import { taskListPlugin } from './syntax/taskLists';
import { underlinePlugin } from './syntax/underline';
import { type WikiLinkOptions, wikiLinkPlugin } from './syntax/wikiLinks';

export interface MarkdownRendererOptions {
  /** Passes HTML of the text through, to be cleaned by `sanitizeHtml`. Otherwise it is shown as text. */
  readonly html?: boolean;
  /** The `file://` address of a document outside the notes. Its relative links start from there. */
  readonly baseFileUrl?: string;
  /** Wiki links and hashtags are marked as clickable when there is somebody to answer; the caller wires the clicks. A wiki link is told by what stands between its brackets. */
  readonly onWikiLinkClick?: (link: string) => void;
  readonly onTagClick?: (tag: string) => void;
  readonly pluginOptions?: {
    readonly highlight?: ClassOption;
    readonly colorText?: ClassOption;
    readonly callout?: ClassOption;
    readonly wikiLink?: Omit<WikiLinkOptions, 'isClickable'>;
    readonly tag?: ClassOption;
    readonly customContainer?: ClassOption;
  };
}

interface MarkdownRenderer {
  readonly render: (markdown: string) => string;
}

/** Turns note Markdown into HTML. Give it `prepareMarkdownForEditor(text)`, and its answer to `sanitizeHtml`. */
export function createMarkdownRenderer({
  html = false,
  baseFileUrl,
  onWikiLinkClick,
  onTagClick,
  pluginOptions: plugins = {},
}: MarkdownRendererOptions = {}): MarkdownRenderer {
  const md = new MarkdownIt({
    html,
    linkify: true,
    typographer: true,
    breaks: true,
    highlight: highlightCode,
  });
  useLinkTargets(md, createLinkTargets(baseFileUrl));
  md.renderer.rules.html_inline = md.renderer.rules.html_block = (tokens, index) =>
    showOtherTags(tokens[index]?.content ?? '');

  // Chinese sets no blank behind punctuation, without which the marks of `**重点：**这是` would stay text.
  md.use(cjkFriendly)
    .use(findAddressesInChinese)
    .use(showWholeAddresses)
    .use(chineseQuotesPlugin)
    .use(dashesPlugin)
    .use(tabsPlugin)
    .use(footnotePlugin);
  // Where two constructs could begin at the same place, the one that is added first wins.
  mathPlugin(md);
  underlinePlugin(md);
  highlightPlugin(md, plugins.highlight);
  colorTextPlugin(md, plugins.colorText);
  hashtagPlugin(md, { ...plugins.tag, isClickable: Boolean(onTagClick) });
  wikiLinkPlugin(md, { ...plugins.wikiLink, isClickable: Boolean(onWikiLinkClick) });
  mergedTableLinksPlugin(md);
  calloutContainerPlugin(md, plugins.customContainer);
  calloutPlugin(md, plugins.callout);
  taskListPlugin(md);

  return { render: (markdown) => md.render(markdown) };
}

function useLinkTargets(md: MarkdownIt, { isValid, toLinkAddress, toImageAddress }: LinkTargets): void {
  md.validateLink = isValid;

  // Names of stored files are looked up letter by letter, not decoded like web addresses.
  const encode = md.normalizeLink;
  md.normalizeLink = (target) =>
    isStoredFilePath(target.replace(/^app:\/\//i, '')) ? target : encode.call(md, target);

  md.renderer.rules.link_open = (tokens, index, options, _env, renderer) => {
    const link = tokens[index];
    link?.attrSet('href', toLinkAddress(link.attrGet('href') ?? ''));
    return renderer.renderToken(tokens, index, options);
  };
  md.renderer.rules.image = (tokens, index, options, _env, renderer) => {
    const image = tokens[index];
    image?.attrSet('src', toImageAddress(image.attrGet('src') ?? ''));
    image?.attrSet('alt', readText(image.children));
    return renderer.renderToken(tokens, index, options);
  };
}

/** The text of a label without its markup, but with everything that is shown. */
function readText(tokens: readonly Token[] | null): string {
  if (!tokens) return '';
  return tokens
    .map((token) => {
      if (token.children) return readText(token.children);
      return /^(?:soft|hard)break$/.test(token.type) ? '\n' : token.content;
    })
    .join('');
}
