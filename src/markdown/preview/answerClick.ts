import type { MouseEvent } from 'react';
import { isOwnAddress } from '../../../common/addresses';
import type { AppBridge } from '../../../common/bridge';
import { errorMessage } from '../../../common/errorMessage';
import type { ResultEnvelope } from '../../../common/types/result';
import { requireBridge } from '../../api/bridge';
import { notifyError, notifyFailure, reportResult } from '../../ui/notify/notify';
import { fileUrlToPath } from '../../utils/links/linkTargets';
import type { MarkdownRendererOptions } from '../createMarkdownRenderer';
import { isStoredFilePath } from '../dialect/storedFiles';
import { openLink } from '../links/openLink';
import { readLinkText } from '../links/readLinkText';

const ITEM_LINK = /^app:\/\/(?:note|whiteboard|todo|todo-list|widget)\//i;

/** Follows the wiki link, tag or other link that was clicked. Those that nobody knows are left to the browser. */
export function answerClick(
  event: MouseEvent,
  { onWikiLinkClick, onTagClick }: Pick<MarkdownRendererOptions, 'onWikiLinkClick' | 'onTagClick'>,
): void {
  if (!(event.target instanceof Element)) return;

  const wikiLink = event.target.closest<HTMLElement>('.markdown-wiki-link');
  if (wikiLink) {
    event.preventDefault();
    if (wikiLink.dataset.wikiTarget) onWikiLinkClick?.(readLinkText(wikiLink));
    return;
  }
  const tag = event.target.closest<HTMLElement>('.markdown-tag');
  if (tag) {
    event.preventDefault();
    if (tag.dataset.tag) onTagClick?.(tag.dataset.tag);
    return;
  }
  const link = event.target.closest<HTMLAnchorElement>('a[href]');
  if (!link) return;
  if (link.getAttribute('href')?.startsWith('#')) {
    // Leads to another place of the same text, which no other window could show.
    link.removeAttribute('target');
    return;
  }
  const open = findOpener(link);
  if (!open) return;
  event.preventDefault();
  void open();
}

/** Nothing for a link that is left to the browser. */
export function findOpener(link: HTMLAnchorElement): (() => Promise<void>) | undefined {
  const written = link.getAttribute('href') ?? '';
  const path = written.replace(/^app:\/\//i, '');
  if (ITEM_LINK.test(written)) return () => openItem(written);
  if (isStoredFilePath(path)) return () => report(({ attachments }) => attachments.open(path));
  // The window's address holds its key, and means nothing to another browser.
  if (link.origin === location.origin || isOwnAddress(link.href)) return async () => {};
  switch (link.protocol) {
    case 'file:':
      return () => report(({ system }) => system.openPath(fileUrlToPath(link.href)));
    case 'app:':
      return () => report(({ attachments }) => attachments.open(link.href));
    case 'http:':
    case 'https:':
    case 'mailto:':
    case 'tel:':
      return () => report(({ system }) => system.openExternal(link.href));
    default:
      return undefined;
  }
}

async function openItem(address: string): Promise<void> {
  try {
    if (!(await openLink(address))) notifyError('引用内容已删除或尚未同步');
  } catch (error) {
    notifyError(errorMessage(error));
  }
}

async function report(open: (core: AppBridge) => Promise<ResultEnvelope>): Promise<void> {
  try {
    reportResult(await open(requireBridge()), '打开');
  } catch (error) {
    notifyFailure(error, '打开失败');
  }
}
