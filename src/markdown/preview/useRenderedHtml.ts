/*
 * Turns a text into HTML and keeps the last result until the next is ready. The first text is
 * rendered before the browser paints, whatever its length.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import type { RenderMarkdown } from './usePreviewRenderer';

/** Up to this length a text is rendered with each letter typed. */
const SHORT_LENGTH = 5000;
const PAUSE_MS = 80;

export function useRenderedHtml(content: string, render: RenderMarkdown): string {
  const [html, setHtml] = useState('');
  const isDrawn = useRef(false);

  useLayoutEffect(() => {
    const update = () => setHtml(renderSafely(content, render));
    const isFirst = !isDrawn.current;
    isDrawn.current = true;
    // 5000 characters are still rendered at once; with 5001, each change within 80 ms cancels the
    // waiting timer and starts another.
    if (isFirst || content.length <= SHORT_LENGTH) return update();
    const timer = setTimeout(update, PAUSE_MS);
    return () => clearTimeout(timer);
  }, [content, render]);

  return html;
}

function renderSafely(content: string, render: RenderMarkdown): string {
  if (!content) return '';
  try {
    return render(content);
  } catch (error) {
    console.error('Markdown 渲染失败:', error);
    return '<div class="markdown-render-error">渲染失败</div>';
  }
}
