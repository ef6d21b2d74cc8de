/*
 * Shows Markdown as HTML, in the style of the page or of the compact bubble. The text is rendered
 * to a string and set as the element's content, so the links in it are not React elements and
 * can't have handlers of their own. One handler on the container therefore finds the link that was
 * clicked and has the system open it.
 */
import { styled } from '@mui/material/styles';
import { type MouseEvent, memo } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { requireBridge } from '../../api/bridge';
import { reportResult } from '../../ui/notify/notify';
import { bubbleMarkdownSx, chatMarkdownSx } from './markdownStyles';
import { renderChatMarkdown } from './renderChatMarkdown';

interface ChatMarkdownProps {
  readonly content: string;
  /** For the floating panel. */
  readonly compact?: boolean;
}

const PageText = styled('div')(({ theme }) => chatMarkdownSx(theme));
const BubbleText = styled('div')(({ theme }) => bubbleMarkdownSx(theme));

/**
 * `memo` spares the rendering of the Markdown as long as the content and the style stay the same.
 */
export const ChatMarkdown = memo(function ChatMarkdown({ content, compact = false }: ChatMarkdownProps) {
  const Text = compact ? BubbleText : PageText;
  return (
    <Text
      onClick={openInBrowser}
      onAuxClick={(event) => event.button === 1 && openInBrowser(event)}
      // biome-ignore lint/security/noDangerouslySetInnerHtml: the renderer shows HTML as text
      dangerouslySetInnerHTML={{ __html: renderChatMarkdown(content) }}
    />
  );
});

/**
 * The target may be an element within the link, hence `closest`. `preventDefault` has to run
 * before the first await, since afterwards the window would already have followed the link. A
 * rejected call is turned into a failed answer, so both kinds of failure reach `reportResult`.
 */
async function openInBrowser(event: MouseEvent): Promise<void> {
  const address = event.target instanceof Element && event.target.closest('a')?.href;
  if (!address) return;
  event.preventDefault();
  const answer = await requireBridge()
    .system.openExternal(address)
    .catch((error) => ({ success: false, error: errorMessage(error) }));
  reportResult(answer, '打开链接');
}
