import type { Slots } from './slotTypes';

/**
 * The pieces of the main window that come from other areas, loaded when they are first drawn:
 * `TodoView: lazily(() => import('../todos/TodoView'), 'TodoView')`. Without its entry a piece is left out, and with it
 * every button, menu entry and key that would lead to it.
 */
export const slots: Slots = {};
