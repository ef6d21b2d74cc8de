import { focusCanvas } from './componentParts';

const CONTENT = '.excalidraw-modal-container .Modal__content';

/**
 * The component's dialogs stand beside the page. They hear keys only while they have the focus, and would hand it to links that
 * are hidden here, or back to a menu that has closed. Answers how to end it.
 */
export function leadDialogs(container: HTMLElement): () => void {
  let isOpen = false;
  const lead = () => {
    const wasOpen = isOpen;
    const content = document.querySelector<HTMLElement>(CONTENT);
    isOpen = content !== null;
    if (content && !content.contains(document.activeElement)) content.focus();
    const present = document.activeElement;
    // Also where the button has it that has opened the dialog.
    const isBoards = present === document.body || container.contains(present);
    if (wasOpen && !isOpen && isBoards) focusCanvas(container);
  };
  // The component moves the focus itself first, where it can.
  const observer = new MutationObserver(() => setTimeout(lead));
  observer.observe(document.body, { childList: true });
  return () => observer.disconnect();
}
