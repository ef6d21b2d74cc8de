import { useMemo } from 'react';
import { createTitleLookup } from '../../../common/markdown/wikiLinks';
import { useLinkGraphStore } from '../../store/linkGraphStore';
import { createMarkdownRenderer, type MarkdownRendererOptions } from '../createMarkdownRenderer';
import { renderNote } from '../renderNote';
import { noteAddress } from './noteAddress';

/** From a note's text to HTML that is safe to insert. */
export type RenderMarkdown = (markdown: string) => string;

export type PreviewOptions = Pick<MarkdownRendererOptions, 'baseFileUrl' | 'onWikiLinkClick' | 'onTagClick'>;

/** Changes with the titles of the notes, because links to missing ones look different. */
export function usePreviewRenderer({
  baseFileUrl,
  onWikiLinkClick,
  onTagClick,
}: PreviewOptions): RenderMarkdown {
  const titleById = useLinkGraphStore((graph) => graph.titleById);
  const isTitle = useMemo(() => createTitleLookup(titleById.values()), [titleById]);
  // Callers often pass new functions for the same purpose, and the text looks the same with each.
  const hasWikiLinkClicks = Boolean(onWikiLinkClick);
  const hasTagClicks = Boolean(onTagClick);

  return useMemo(() => {
    const renderer = createMarkdownRenderer({
      html: true,
      baseFileUrl,
      onWikiLinkClick: hasWikiLinkClicks ? ignore : undefined,
      onTagClick: hasTagClicks ? ignore : undefined,
      pluginOptions: {
        wikiLink: {
          isTitle,
          resolveLink: (target) => noteAddress(target) + (isTitle(target) ? '' : '?__not_found__=1'),
        },
        customContainer: { className: 'markdown-container' },
      },
    });
    return (markdown) => renderNote(renderer, markdown);
  }, [baseFileUrl, hasWikiLinkClicks, hasTagClicks, isTitle]);
}

/** The clicks are answered by the page. */
function ignore(): void {}
