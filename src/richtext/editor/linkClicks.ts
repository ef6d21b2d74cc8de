import { Extension } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';
import type { MouseEvent as ReactMouseEvent } from 'react';
import { isStoredFilePath } from '../../../common/markdown/storedFiles';
import { findOpener, followWikiLink } from '../../markdown/preview/answerClick';
import type { WYSIWYGEditorProps } from './editorFace';

/** A click opens links to notes, todos and files. In a web link it only sets the caret: that opens from its bubble. */
export const linkClicks = Extension.create({
  name: 'linkClicks',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleClickOn: (_view, _at, _node, _start, event, isDirect) => isDirect && openLocalLink(event),
      },
    }),
  ],
});

function openLocalLink({ target, button }: MouseEvent): boolean {
  const link = button === 0 && target instanceof Element && target.closest<HTMLAnchorElement>('a[href]');
  if (!link) return false;
  const written = link.getAttribute('href') ?? '';
  const open = (/^(?:app|file):\/\//i.test(written) || isStoredFilePath(written)) && findOpener(link);
  if (open) void open();
  return Boolean(open);
}

export function answerWikiLinkClick(
  event: ReactMouseEvent,
  open: WYSIWYGEditorProps['onWikiLinkClick'],
): void {
  const link =
    event.target instanceof Element ? event.target.closest<HTMLElement>('a[data-wiki-target]') : null;
  if (!link?.dataset.wikiTarget) return;
  event.preventDefault();
  event.stopPropagation();
  followWikiLink(link, open);
}
