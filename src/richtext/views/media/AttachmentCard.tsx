/*
 * Draws an attached file as a button with a badge and a name, both derived from its address and
 * alternative text. Cancelling the default of the mouse press keeps the focus where it is, while
 * the click still comes through and opens the file.
 */
import type { MouseEventHandler } from 'react';
import { describeAttachment, openAttachment } from '../../../markdown/preview/storedFiles/attachmentCard';

interface AttachmentCardProps {
  readonly src: string;
  readonly alt: string;
  readonly onContextMenu: MouseEventHandler;
}

/** Stands for a file that can only be opened. */
export function AttachmentCard({ src, alt, onContextMenu }: AttachmentCardProps) {
  const { name, badge } = describeAttachment(src, alt);
  return (
    <button
      type="button"
      className="markdown-attachment"
      title={`打开 ${name}`}
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => void openAttachment(src)}
      onContextMenu={onContextMenu}
    >
      <span className="markdown-attachment-badge">{badge}</span>
      <span className="markdown-attachment-name">{name}</span>
    </button>
  );
}
