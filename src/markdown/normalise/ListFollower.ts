import { measureIndent } from './blanks';

const ITEM = /^([ \t]*)([-+*]|\d{1,9}[.)])(?:([ \t]+)|$)/;

export function isListItem(line: string): boolean {
  return ITEM.test(line);
}

/** Knows, going from line to line, whether indented text belongs to a list. */
export class ListFollower {
  /** Where the text of the last item begins, in columns; 0 outside of lists. */
  indent = 0;

  follow(line: string): void {
    const item = ITEM.exec(line);
    if (item) {
      const [, indent = '', marker = '', gap = ''] = item;
      // Where more than four blanks stand behind the marker, all but the first belong to code.
      const gapWidth = gap.length > 4 ? 1 : Math.max(gap.length, 1);
      this.indent = measureIndent(indent) + marker.length + gapWidth;
    } else if (/^[^ \t]/.test(line)) {
      this.indent = 0;
    }
  }
}
