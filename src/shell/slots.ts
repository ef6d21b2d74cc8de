import { LazyTodoEditDialog } from '../todos/dialogs/LazyTodoEditDialog';
import { TodoDialogHost } from '../todos/dialogs/TodoDialogHost';
import { lazily } from './lazily';
import type { Slots } from './slotTypes';

/**
 * The pieces of the main window that come from other areas, loaded when they are first drawn:
 * `TodoView: lazily(() => import('../todos/TodoView'), 'TodoView')`. Without its entry a piece is left out, and with it
 * every button, menu entry and key that would lead to it.
 */
export const slots: Slots = {
  TodoView: lazily(() => import('../todos/TodoView'), 'TodoView'),
  CreateTodoDialog: lazily(() => import('../todos/dialogs/CreateTodoDialog'), 'CreateTodoDialog'),
  TodoEditDialog: LazyTodoEditDialog,
  // It must hear the first request, and loads its dialogs late itself.
  TodoDialogHost,
};
