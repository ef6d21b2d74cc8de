import type { States } from '../states';

export type Name = number | string;

/** A line that says something, with the blank ones above it. The last one says nothing, and only ends its text. */
export interface Line {
  /** Its number in the text, until it gets a name that it has in all three. */
  id: Name;
  readonly blanks: string;
  /** The list item that it belongs to. */
  readonly parent: Line | undefined;
  /**
   * Blanks and the signs of quotes, beyond those that its parent asks for. With a tab it begins where that does. Nothing for an
   * item that begins in the line of another.
   */
  readonly indent: string | undefined;
  /** Of an item or a heading that has one, or else "". */
  readonly number: string;
  content: Content;
  /** What it is recognised by. */
  readonly key: string;
  /** The index of the line with which its paragraph, list, table, quote or fenced block begins. */
  readonly part: number;
  /** Whether that is fenced, as code, formulas and callouts are. */
  readonly isFenced: boolean;
}

export interface Content {
  /** The bullet, the signs of a heading, or those around a number. */
  readonly marker: string;
  readonly box: string;
  readonly words: string;
}

export type Texts = Required<States<readonly Line[]>>;
