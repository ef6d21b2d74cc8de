import { type RefObject, useEffect, useLayoutEffect, useMemo, useReducer, useRef } from 'react';
import { onSynced } from '../../store/onSynced';
import { holdSight } from '../../utils/dom/holdSight';
import { fillEmbeds } from './embeds/fillEmbeds';
import { parsePage } from './parsePage';
import { showLateFiles, showStoredFiles } from './storedFiles/showStoredFiles';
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

  const bringBack = useRef<() => void>(undefined);
  useLayoutEffect(() => {
    const page = pageRef.current;
    if (!page) return;
    // Who writes in the source beside the page wants to see what comes of it.
    const isWritten = document.activeElement instanceof HTMLTextAreaElement;
    bringBack.current = isWritten ? undefined : holdSight(page, page);
    page.replaceChildren(parsePage(html));
  }, [pageRef, html]);

  // A new renderer knows of new titles: notes that were missing may be there now.
  useLayoutEffect(() => {
    if (pageRef.current) fillEmbeds(pageRef.current, render, countLateEmbed);
  }, [pageRef, html, render]);

  useLayoutEffect(() => {
    if (pageRef.current) void showStoredFiles(pageRef.current, showAudioTranscription);
  }, [pageRef, drawing, showAudioTranscription]);

  useEffect(() => onSynced(() => pageRef.current && showLateFiles(pageRef.current)), [pageRef]);

  // Only now everything has its height.
  useLayoutEffect(() => {
    bringBack.current?.();
    bringBack.current = undefined;
  }, [drawing]);

  return drawing;
}
