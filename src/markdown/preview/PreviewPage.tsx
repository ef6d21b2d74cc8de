/*
 * Holds the element in which a rendered text is read, and answers what the user does there. React
 * gives that element no children: the hooks work on it through one shared ref, and the handlers
 * sit on it as a whole, finding out from the event's target what was meant. An image can be
 * enlarged by a double click, which is the only state kept here, or copied by a right click.
 */
import Box from '@mui/material/Box';
import type { SxProps, Theme } from '@mui/material/styles';
import { type MouseEvent, useRef, useState } from 'react';
import { ImageLightbox } from '../../ui/lightbox/ImageLightbox';
import { sxList } from '../../ui/styles/sxList';
import { useFloatingTableScrollbar } from '../../ui/tableScrollbar/useFloatingTableScrollbar';
import { answerClick } from './answerClick';
import { copyForOthers } from './copyForOthers';
import { copyImage } from './copyImage';
import { previewSx } from './styles/previewSx';
import { useCalmOpening } from './useCalmOpening';
import { useDrawnPage } from './useDrawnPage';
import { useLinkedTasks } from './useLinkedTasks';
import type { PreviewOptions, RenderMarkdown } from './usePreviewRenderer';

/** In characters. The browser would take minutes to lay out the text of a whole book at once. */
const LONG_PAGE = 300_000;
/**
 * Paragraphs out of view are neither laid out nor painted. Each counts as 2em high until it has
 * been drawn once, after which the browser remembers its real height.
 */
const drawWhenSeenSx = { '& > p': { contentVisibility: 'auto', containIntrinsicSize: 'auto 2em' } } as const;

interface PreviewPageProps extends Omit<PreviewOptions, 'baseFileUrl'> {
  readonly sx?: SxProps<Theme>;
  readonly html: string;
  readonly render: RenderMarkdown;
  readonly showAudioTranscription: boolean;
}

export function PreviewPage({
  html,
  render,
  sx,
  onWikiLinkClick,
  onTagClick,
  showAudioTranscription,
}: PreviewPageProps) {
  const pageRef = useRef<HTMLDivElement>(null);
  const [enlargedImage, setEnlargedImage] = useState<string | null>(null);
  // The result goes on to useLinkedTasks, so this hook has to run first.
  const drawing = useDrawnPage(pageRef, { html, render, showAudioTranscription });
  useLinkedTasks(pageRef, drawing);
  useCalmOpening(pageRef);
  useFloatingTableScrollbar(pageRef, { selector: 'table' });

  // Without an image it leaves the event alone, so a double click on a word still selects it.
  const enlarge = (event: MouseEvent) => {
    const address = findImageAddress(event);
    if (!address) return;
    event.preventDefault();
    setEnlargedImage(address);
  };
  // Takes the place of the context menu, on images only. Nobody waits for copyImage, which reports
  // its own failures.
  const copy = (event: MouseEvent) => {
    const address = findImageAddress(event);
    if (!address) return;
    event.preventDefault();
    void copyImage(address);
  };

  // The length counts the tags of the HTML as well as its words. The caller's styles come last and
  // so win over those of the preview.
  return (
    <>
      <Box
        ref={pageRef}
        className="markdown-preview markdown-preview-content"
        data-zezar-scroll-source="true"
        sx={[previewSx, html.length > LONG_PAGE && drawWhenSeenSx, ...sxList(sx)]}
        onClick={(event) => answerClick(event, { onWikiLinkClick, onTagClick })}
        onDoubleClick={enlarge}
        onContextMenu={copy}
        onCopy={({ currentTarget }) => copyForOthers(currentTarget)}
      />
      <ImageLightbox src={enlargedImage} onClose={() => setEnlargedImage(null)} />
    </>
  );
}

/**
 * Gives the address as written, not resolved against the window. An image without one yields null,
 * or an empty string, and the callers ignore both.
 */
function findImageAddress({ target }: MouseEvent): string | null {
  return target instanceof HTMLImageElement ? target.getAttribute('src') : null;
}
