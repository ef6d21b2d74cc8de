import { isImeComposing } from '../../utils/dom/isImeComposing';

/** By then an input method would have answered a key. Some, such as Shift, begin no word. */
const LONGEST_ANSWER_MS = 300;

/** The word that an input method is making in a field. What takes the focus from there before its end, loses letters. */
export class InputMethodWord {
  private finished = Promise.resolve();
  private end: (() => void) | undefined;
  private patience: ReturnType<typeof setTimeout> | undefined;

  constructor(field: HTMLElement) {
    // The key is heard first. Until the word begins, only the input method has the letter.
    field.addEventListener('keydown', (event) => {
      if (event.isComposing || !isImeComposing(event)) return;
      this.begin();
      this.patience = setTimeout(() => this.end?.(), LONGEST_ANSWER_MS);
    });
    field.addEventListener('compositionupdate', () => this.begin());
    field.addEventListener('compositionend', () => this.end?.());
  }

  finish(): Promise<void> {
    return this.finished;
  }

  private begin(): void {
    clearTimeout(this.patience);
    if (this.end) return;
    this.finished = new Promise((resolve) => {
      this.end = () => {
        this.end = undefined;
        resolve();
      };
    });
  }
}
