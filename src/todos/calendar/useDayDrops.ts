import { type DragEvent, useRef } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { carriesFiles } from '../../ui/attachments/takeFiles';
import type { TodoDrag } from '../shared/useTodoDrag';
import { moveNoteToDay } from './moveNoteToDay';

type Drag = DragEvent<HTMLElement>;

/** Lets the days take the chips of notes as well as those of todos. */
export function useDayDrops(drag: TodoDrag) {
  const draggedNote = useRef<PageNote | null>(null);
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
      onDragOver: (event: Drag) => accept(event, day),
      onDragLeave: drag.handleDragLeave,
      onDrop: (event: Drag) => {
        if (drag.draggedTodo) return drag.handleDropDate(event, day);
        const note = endDrag();
        if (!note && carriesFiles(event)) return;
        event.preventDefault();
        return note && moveNoteToDay(note, day);
      },
    }),
  };
}

export type DayDrops = ReturnType<typeof useDayDrops>;
