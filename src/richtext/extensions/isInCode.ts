import type { Mark } from '@tiptap/pm/model';
import type { EditorState } from '@tiptap/pm/state';

/** Those that the next typed character would get. */
export function currentMarks({ storedMarks, selection }: EditorState): readonly Mark[] {
  return storedMarks ?? selection.$from.marks();
}

/** Whether the selection begins in a code block or in inline code. */
export function isInCode(state: EditorState): boolean {
  const isBlock = state.selection.$from.parent.type.spec.code ?? false;
  return isBlock || currentMarks(state).some(({ type }) => type.spec.code);
}
