import { lazily } from '../../utils/lazily';

/** Loaded when it is first drawn: it holds the rich-text editor, which in turn can open it. */
export const LazyTodoEditDialog = lazily(() => import('./TodoEditDialog'), 'TodoEditDialog');
