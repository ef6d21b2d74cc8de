import { type RefObject, useLayoutEffect, useMemo, useReducer } from 'react';
import { fillEmbeds } from './embeds/fillEmbeds';
import { parsePage } from './parsePage';
import { showStoredFiles } from './storedFiles/showStoredFiles';
import type { RenderMarkdown } from './usePreviewRenderer';

interface PageContent {
  readonly html: string;
  readonly render: RenderMarkdown;
  readonly showAudioTranscription: boolean;
}

/** Another one for each change of what stands on the page. */
export type Drawing = Readonly<Record<string, unknown>>;

/** Puts the text on the page, with the notes and files that it embeds. */
export function useDrawnPage(
  pageRef: RefObject<HTMLElement | null>,
  { html, render, showAudioTranscription }: PageContent,
): Drawing {
  const [lateEmbeds, countLateEmbed] = useReducer((count: number) => count + 1, 0);
  const drawing = useMemo(() => ({ html, render, lateEmbeds }), [html, render, lateEmbeds]);

  useLayoutEffect(() => pageRef.current?.replaceChildren(parsePage(html)), [pageRef, html]);

  // A new renderer knows of new titles: notes that were missing may be there now.
  useLayoutEffect(() => {
    if (pageRef.current) fillEmbeds(pageRef.current, render, countLateEmbed);
  }, [pageRef, html, render]);

  useLayoutEffect(() => {
    if (pageRef.current) void showStoredFiles(pageRef.current, showAudioTranscription);
  }, [pageRef, drawing, showAudioTranscription]);

  return drawing;
}
