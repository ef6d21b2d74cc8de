import { TypedText } from '../../../common/markdown/typedText';
import { getMarkdownTools } from '../transfer/outsideCode';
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

  /** What a todo says after this was read from its calendar. Earlier versions wrote there what the todo `present`ly says. */
  read(text: string, present = ''): string {
    if (text === present) return present;
    const { text: written, write } = this.typed.fromMarkdown(present);
    return toItemText(text) === toItemText(written) ? present : write(text);
  }
}
