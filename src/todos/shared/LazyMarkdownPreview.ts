import { lazy } from 'react';

/** For views that seldom show Markdown, and shouldn't wait for its renderer. */
export const LazyMarkdownPreview = lazy(async () => ({
  default: (await import('../../editor/preview/MarkdownPreview')).MarkdownPreview,
}));
