import { useState } from 'react';
import { useHomeStore } from '../../store/home';

/** Answers for each card how its frame takes part in a drag; null stands for the slot at the end. */
export function useCardDrag() {
  const [draggedId, setDraggedId] = useState<string | null>(null);
  const [hoveredId, setHoveredId] = useState<string | null>(null);
  const onDragEnd = () => {
    setDraggedId(null);
    setHoveredId(null);
  };
  return (id: string | null) => ({
    dragOver: draggedId !== null && id !== null && id === hoveredId && id !== draggedId,
    onDragStart: () => setDraggedId(id),
    onDragOver: () => setHoveredId(id),
    onDrop: () => {
      if (draggedId !== null) useHomeStore.getState().moveCard(draggedId, id);
      onDragEnd();
    },
    onDragEnd,
  });
}
