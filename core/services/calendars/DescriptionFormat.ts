import { TypedText } from '../../../common/markdown/typedText';
import { getMarkdownTools } from '../transfer/outsideCode';
import { fingerprint } from './fingerprint';
import { toItemText } from './itemText';

/** Todos describe themselves in Markdown, and calendars in plain text. */
export class DescriptionFormat {
  private constructor(private readonly typed: TypedText) {}

  static async load(): Promise<DescriptionFormat> {
    return new DescriptionFormat(new TypedText(await getMarkdownTools()));
  }

  /** For a calendar. Markdown that says more than plain text stays as it is. */
  write(description: string | null): string {
    return this.typed.fromMarkdown(description ?? '').text;
  }

  /** For another computer, which would take Markdown such as `*this*` for typed signs. Empty where it would read the same. */
  mark(description: string | null): string {
    const text = description ?? '';
    return this.write(text) === text && this.read(text) !== text ? markOf(text) : '';
  }

  /**
   * What a todo says after this was read from its calendar. Earlier versions wrote there what the todo `present`ly says. A text
   * that was changed since has lost its `mark`.
   */
  read(text: string, present = '', mark = ''): string {
    if (text === present || isMarked(text, mark)) return text;
    const { text: written, write } = this.typed.fromMarkdown(present);
    return toItemText(text) === toItemText(written) ? present : write(text);
  }
}

/** Whether a text was written as Markdown, and nobody has changed it since. */
export function isMarked(text: string, mark: string | undefined): boolean {
  return mark === markOf(text);
}

function markOf(text: string): string {
  return fingerprint(toItemText(text).trim());
}
