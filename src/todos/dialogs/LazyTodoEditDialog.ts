import { lazy } from 'react';

/** Loaded when it is first drawn: it holds the rich-text editor, which in turn can open it. */
export const LazyTodoEditDialog = lazy(async () => ({
  default: (await import('./TodoEditDialog')).TodoEditDialog,
}));
