import { lazily } from '../../utils/lazily';

export const LazyInsertTodoDialog = lazily(
  () => import('../../todos/embed/InsertTodoDialog'),
  'InsertTodoDialog',
);
