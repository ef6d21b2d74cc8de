import { type DragEvent, useRef } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { carriesFiles } from '../../ui/attachments/takeFiles';
import type { TodoDrag } from '../shared/useTodoDrag';
import { moveNoteToDay } from './moveNoteToDay';

type Drag = DragEvent<HTMLElement>;

/** Lets the days take the chips of notes as well as those of todos. */
export function useDayDrops(drag: TodoDrag) {
  const draggedNote = useRef<PageNote | null>(null);
  const sourceCell = useRef<EventTarget>(null);
  const endDrag = () => {
    const note = draggedNote.current;
    draggedNote.current = null;
    drag.takeDraggedTodo();
    return note;
  };
  const accept = (event: Drag, day: Date) => {
    if (draggedNote.current || drag.draggedTodo) drag.handleDragOver(event, day);
  };

  return {
    noteChipProps: (note: PageNote) => ({
      draggable: true,
      onDragStart: ({ dataTransfer }: Drag) => {
        draggedNote.current = note;
        dataTransfer.effectAllowed = 'move';
        dataTransfer.setData('text/plain', String(note.id));
      },
      onDragEnd: endDrag,
    }),
    dayProps: (day: Date) => ({
      onDragStart: ({ currentTarget }: Drag) => {
        sourceCell.current = currentTarget;
      },
      onDragOver: (event: Drag) => accept(event, day),
      onDragLeave: drag.handleDragLeave,
      onDrop: (event: Drag) => {
        // Put back on a day on which it was done, a repeating todo keeps the one on which it is due.
        const isPutBack = event.currentTarget === sourceCell.current;
        if (drag.draggedTodo && !isPutBack) return drag.handleDropDate(event, day);
        const note = endDrag();
        if (!note && carriesFiles(event)) return;
        event.preventDefault();
        return note && moveNoteToDay(note, day);
      },
    }),
  };
}

export type DayDrops = ReturnType<typeof useDayDrops>;
