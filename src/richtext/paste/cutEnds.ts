import { Fragment, type Node, type ResolvedPos, type Slice } from '@tiptap/pm/model';
import type { Selection } from '@tiptap/pm/state';
import { hiddenLength } from '../extensions/calloutDecoration';

/** Whether several copied lines begin or end with only a part of one. */
export interface CutEnds {
  readonly start: boolean;
  readonly end: boolean;
}

export const WHOLE_LINES: CutEnds = { start: false, end: false };
const ATTRIBUTE = 'data-cut-ends';

export function findCutEnds({ openStart, openEnd }: Slice, { $from, $to }: Selection): CutEnds {
  return {
    start: openStart > 0 && !beginsLine($from),
    end: openEnd > 0 && !beginsLine($to) && !endsLine($to),
  };
}

/** Also one of several in a paragraph or in code. */
export function beginsLine($at: ResolvedPos): boolean {
  const { nodeBefore, parentOffset } = $at;
  return (
    parentOffset <= hiddenLength($at) || isBreak(nodeBefore) || Boolean(nodeBefore?.text?.endsWith('\n'))
  );
}

export function endsLine({ nodeAfter }: ResolvedPos): boolean {
  return !nodeAfter || isBreak(nodeAfter) || Boolean(nodeAfter.text?.startsWith('\n'));
}

/** Between lines of one paragraph. */
export function isBreak(node: Node | null | undefined): boolean {
  return node?.type.name === 'hardBreak';
}

/** Whole lines are mostly selected up to the start of the next one, of which nothing is meant. */
export function withoutLineBelow(content: Fragment): Fragment {
  const last = content.lastChild;
  if (!last || last.isLeaf) return content;
  const rest = last.isTextblock ? last.content : withoutLineBelow(last.content);
  if (rest.size > 0) return content.replaceChild(content.childCount - 1, last.copy(rest));
  return Fragment.fromArray(content.content.slice(0, -1));
}

/** The clipboard tells nothing else of it. */
export function noteCutEnds(copied: ParentNode, { start, end }: CutEnds): void {
  if (start || end) copied.firstElementChild?.setAttribute(ATTRIBUTE, `${start} ${end}`);
}

export function readCutEnds(html: string): CutEnds {
  const [, start, end] = new RegExp(`<[^>]* ${ATTRIBUTE}="(\\w+) (\\w+)"`).exec(html) ?? [];
  return { start: start === 'true', end: end === 'true' };
}
