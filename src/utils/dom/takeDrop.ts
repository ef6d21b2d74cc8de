/**
 * Keeps a drop from the element under the pointer. That has seen something come, and is told that it left, or it would go on
 * inviting it.
 */
export function takeDrop(event: DragEvent): void {
  event.preventDefault();
  event.stopImmediatePropagation();
  event.target?.dispatchEvent(
    new DragEvent('dragleave', { bubbles: true, dataTransfer: event.dataTransfer }),
  );
}
