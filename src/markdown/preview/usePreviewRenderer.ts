import { useMemo } from 'react';
import { useLinkGraphStore } from '../../store/linkGraphStore';
import { createMarkdownRenderer, type MarkdownRendererOptions } from '../createMarkdownRenderer';
import { prepareMarkdownForEditor } from '../normalise/prepareMarkdownForEditor';
import { sanitizeHtml } from '../sanitizeHtml';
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
  const titles = useMemo(() => new Set([...titleById.values()].map(simplify)), [titleById]);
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
          resolveLink: (target) =>
            noteAddress(target) + (titles.has(simplify(target)) ? '' : '?__not_found__=1'),
        },
        customContainer: { className: 'markdown-container' },
      },
    });
    return (markdown) => sanitizeHtml(renderer.render(prepareMarkdownForEditor(markdown)));
  }, [baseFileUrl, hasWikiLinkClicks, hasTagClicks, titles]);
}

/** As a click on the link compares them. */
function simplify(title: string): string {
  return title.trim().toLowerCase();
}

/** The clicks are answered by the page. */
function ignore(): void {}
