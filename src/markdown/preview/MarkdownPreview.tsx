/*
 * Shows a Markdown text as a page, or a hint when there is nothing to read. The options become a
 * render function, which turns the content into HTML, and PreviewPage gets both along with the
 * click handlers.
 */
import Box from '@mui/material/Box';
import type { SxProps, Theme } from '@mui/material/styles';
import { sxList } from '../../ui/styles/sxList';
import { PreviewPage } from './PreviewPage';
import { type PreviewOptions, usePreviewRenderer } from './usePreviewRenderer';
import { useRenderedHtml } from './useRenderedHtml';

export interface MarkdownPreviewProps extends PreviewOptions {
  readonly content: string;
  readonly sx?: SxProps<Theme>;
  readonly showAudioTranscription?: boolean;
}

/** A note's text as a page to read, whose links, files and tasks can be used. */
export function MarkdownPreview({
  content,
  sx,
  onWikiLinkClick,
  onTagClick,
  baseFileUrl,
  showAudioTranscription = true,
}: MarkdownPreviewProps) {
  const render = usePreviewRenderer({ baseFileUrl, onWikiLinkClick, onTagClick });
  const html = useRenderedHtml(content, render);

  // Comes after the hooks, which React must call in the same order each time. It tests the content
  // and not the HTML, which lags behind for long texts, so the hint appears at once.
  if (!/\S/.test(content)) {
    return <Box sx={[HINT_SX, ...sxList(sx)]}>开始输入内容以查看Markdown预览</Box>;
  }
  return (
    <PreviewPage
      html={html}
      render={render}
      sx={sx}
      onWikiLinkClick={onWikiLinkClick}
      onTagClick={onTagClick}
      showAudioTranscription={showAudioTranscription}
    />
  );
}

const HINT_SX = {
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'center',
  height: '100%',
  padding: '24px',
  textAlign: 'center',
  color: 'text.secondary',
} as const;
