import { escapeMarkup } from '../escapeMarkup';
import { insertAt } from './place';

interface Insertion {
  /** What the text has replaced. */
  readonly start: number;
  readonly end: number;
  /** Whether the text area has taken the text itself, as one step that the user can undo. */
  readonly success: boolean;
  /** All of the text afterwards. */
  readonly nextValue: string;
}

interface InsertionOptions {
  /** The text that is being edited, where the text area may lag behind it. */
  readonly getValue?: () => string;
  /** Takes over the whole text when the text area couldn't insert it. */
  readonly onFallback?: (nextValue: string) => void;
}

/** Puts a text in the place of the selection. */
export function insertTextAtCursor(
  area: HTMLTextAreaElement | null,
  text: string,
  { getValue, onFallback }: InsertionOptions = {},
): Insertion {
  if (!area) return { start: 0, end: 0, success: false, nextValue: '' };
  const { selectionStart: start, selectionEnd: end } = area;
  const value = getValue?.() ?? area.value;
  area.focus();
  area.setSelectionRange(start, end);
  if (insertUndoably(text)) return { start, end, success: true, nextValue: area.value };

  const nextValue = insertAt({ start, end }, value, text);
  onFallback?.(nextValue);
  return { start, end, success: false, nextValue };
}

/**
 * A text area takes HTML as the text that it shows. The command for plain text types line after line, which holds up the
 * page for seconds when there are a thousand, and what is typed next would belong to the same step.
 */
function insertUndoably(text: string): boolean {
  try {
    return document.execCommand('insertHTML', false, escapeMarkup(text));
  } catch {
    return false;
  }
}
