import { useState } from 'react';
import { ShowAllButton, WholeText } from './cardParts';

/** A longer one opens at a click, so that the card's buttons stay in sight. */
const SHORT_CHARS = 200;

/** A text that a yes will store. */
export function NewText({ text }: { readonly text: string }) {
  const [isOpen, setIsOpen] = useState(false);
  if (text.trim() === '') return null;
  if (isOpen || text.length <= SHORT_CHARS) return <WholeText>{text}</WholeText>;
  return <ShowAllButton onClick={() => setIsOpen(true)}>{`显示全文，共 ${text.length} 字`}</ShowAllButton>;
}
