import type { SyntheticEvent } from 'react';

export const keepEvent = (event: SyntheticEvent) => event.stopPropagation();

/**
 * For menus and popovers: React hands the events of a layer on to the component that opened it, where a click
 * would also open the row beneath, and Enter would also confirm the dialog.
 */
export const keepEvents = { onClick: keepEvent, onDoubleClick: keepEvent, onKeyDown: keepEvent };
