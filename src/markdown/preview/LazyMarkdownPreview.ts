import { lazily } from '../../utils/lazily';

/** For views that seldom show Markdown, and shouldn't wait for its renderer. */
export const LazyMarkdownPreview = lazily(() => import('./MarkdownPreview'), 'MarkdownPreview');
