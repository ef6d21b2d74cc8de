/*
 * Decides what a click in a rendered text leads to. answerClick looks outwards from the clicked
 * element for a wiki link, then a tag, then a plain link, and stops at the first it finds. Anchors
 * scroll within the page, while findOpener picks a way to open other links from their address.
 * What the core answers, or fails to, reaches the user through report.
 */
import type { MouseEvent } from 'react';
import { isOwnAddress } from '../../../common/addresses';
import type { AppBridge } from '../../../common/bridge';
import { isStoredFilePath } from '../../../common/markdown/storedFiles';
import type { ResultEnvelope } from '../../../common/types/result';
import { requireBridge } from '../../api/bridge';
import { notifyError, notifyFailure, notifyInfo, reportResult } from '../../ui/notify/notify';
import { fileUrlToPath } from '../../utils/links/linkTargets';
import type { MarkdownRendererOptions } from '../createMarkdownRenderer';
import { followAnchor } from '../links/followAnchor';
import { followLink, NO_TARGET } from '../links/openLink';
import { readLinkText } from '../links/readLinkText';

const ITEM_LINK = /^app:\/\/(?:note|whiteboard|todo|todo-list|widget)\//i;

/** Follows the wiki link, tag or other link that was clicked. Those that nobody knows are left to the browser. */
export function answerClick(
  event: MouseEvent<Element>,
  { onWikiLinkClick, onTagClick }: Pick<MarkdownRendererOptions, 'onWikiLinkClick' | 'onTagClick'>,
): void {
  if (!(event.target instanceof Element)) return;

  // Must come before the search for a[href], because a wiki link is an a element too. One without
  // a target swallows the click.
  const wikiLink = event.target.closest<HTMLElement>('.markdown-wiki-link');
  if (wikiLink) {
    event.preventDefault();
    if (wikiLink.dataset.wikiTarget) followWikiLink(wikiLink, onWikiLinkClick);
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
  const written = link.getAttribute('href') ?? '';
  // Tests the address as written, since link.href would put the window's address before the #. The
  // target is then looked for within the page that holds the handler.
  if (written.startsWith('#')) {
    event.preventDefault();
    followAnchor(written, event.currentTarget);
    return;
  }
  const open = findOpener(link);
  // The default is prevented only once an opener is found. Otherwise the browser would have
  // nothing left to follow.
  if (!open) return;
  event.preventDefault();
  void open();
}

/** Files outside and earlier versions are shown without their notes. */
export function followWikiLink(
  link: HTMLElement,
  open: MarkdownRendererOptions['onWikiLinkClick'] = () =>
    notifyInfo('[[…]] 链接只能在笔记里打开，外部文件请先「导入为笔记」'),
): void {
  open(readLinkText(link));
}

/** Nothing for a link that is left to the browser. */
export function findOpener(link: HTMLAnchorElement): (() => Promise<void>) | undefined {
  // Both forms of the address are needed: the written one tells items and stored files apart, the
  // resolved one gives origin and protocol.
  const written = link.getAttribute('href') ?? '';
  const path = written.replace(/^app:\/\//i, '');
  if (ITEM_LINK.test(written)) return () => followLink(written);
  // Has to stand before the test of the origin. A relative attachments/a.pdf resolves to the
  // window's own origin, and would be reported as leading nowhere.
  if (isStoredFilePath(path)) return () => report(({ attachments }) => attachments.open(path));
  // The window's address holds its key, and means nothing to another browser.
  if (link.origin === location.origin || isOwnAddress(link.href)) return async () => notifyError(NO_TARGET);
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

/**
 * The bridge is fetched inside the try, so an error from there becomes a toast like one from the
 * call itself. An answer without success doesn't throw, and is left to reportResult.
 */
async function report(open: (core: AppBridge) => Promise<ResultEnvelope>): Promise<void> {
  try {
    reportResult(await open(requireBridge()), '打开');
  } catch (error) {
    notifyFailure(error, '打开失败');
  }
}
