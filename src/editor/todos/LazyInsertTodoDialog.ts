import { lazy } from 'react';

export const LazyInsertTodoDialog = lazy(async () => ({
  default: (await import('../../todos/embed/InsertTodoDialog')).InsertTodoDialog,
}));
