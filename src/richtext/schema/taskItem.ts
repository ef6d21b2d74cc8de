import { InputRule } from '@tiptap/core';
import { TaskItem } from '@tiptap/extension-list';
import { Fragment, type Node, type ResolvedPos } from '@tiptap/pm/model';
import { parseTodoReferenceHref } from '../../../common/markdown/todoReferences';
import { normalizeLinkHref } from '../../markdown/links/normalizeLinkHref';
import { ZERO_WIDTH_SPACE } from '../../markdown/normalise/blanks';
import { takeBoxes } from '../blocks/takeBoxes';
import { htmlAttribute } from './attributes';
import { isAtItemStart } from './lists';
import { makeTask } from './makeTask';
import { plainText } from './plainText';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    linkedTask: {
      /** Makes an ordinary task of the linked one at the position. The todo stays. */
      unlinkTask: (position: number) => ReturnType;
    };
  }
}

/** `todoRef` names the todo that a task is linked to. */
export const NoteTaskItem = TaskItem.extend({
  addAttributes() {
    const { todoRef } = htmlAttribute('todoRef', 'data-todo-ref', null);
    return { ...this.parent?.(), todoRef: { ...todoRef, keepOnSplit: false } };
  },

  addInputRules() {
    const ofItem = new InputRule({
      find: /^\s*\[([ x]?)\]\s$/,
      handler: ({ state: { tr }, range, match }) => {
        if (!isAtItemStart(tr.doc.resolve(range.from))) return null;
        return makeTask(tr.delete(range.from, range.to), range.from, match[1] === 'x') ? undefined : null;
      },
    });
    return [ofItem, ...(this.parent?.() ?? [])].map(withoutBoxes);
  },

  addCommands: () => ({
    unlinkTask:
      (position) =>
      ({ tr, dispatch }) => {
        const item = position >= 0 && position < tr.doc.content.size ? tr.doc.nodeAt(position) : null;
        if (item?.type.name !== 'taskItem' || !item.attrs.todoRef) return false;
        if (dispatch) tr.setNodeAttribute(position, 'todoRef', null);
        return true;
      },
  }),
}).configure({ nested: true, a11y: { checkboxLabel: taskItemText } });

function withoutBoxes({ find, handler, undoable }: InputRule): InputRule {
  return new InputRule({
    find,
    undoable,
    handler: (props) => {
      const answer = handler(props);
      if (answer !== null) takeBoxes(props.state.tr);
      return answer;
    },
  });
}

/** Whether the place stands in the words of a task. */
export function isInTask($at: ResolvedPos): boolean {
  return $at.depth > 1 && $at.node(-1).type.name === 'taskItem';
}

/**
 * What a task says, without the lists below it. A linked task is stored without marks, so the address of a link stands
 * behind its words.
 */
export function taskItemText({ firstChild }: Node): string {
  return firstChild ? textWithAddresses(firstChild) : '';
}

/** The words of a text block, with the address of a link behind its own. */
export function textWithAddresses({ children: nodes }: Node): string {
  let text = '';
  let words = '';
  for (const [index, node] of nodes.entries()) {
    words += plainText(Fragment.from(node));
    const address = linkTarget(node);
    if (address === linkTarget(nodes[index + 1])) continue;
    text += isSameAddress(words, address) ? words : `${words} (${address})`;
    words = '';
  }
  return (text + words).replaceAll(ZERO_WIDTH_SPACE, '').trim();
}

function linkTarget(node: Node | undefined): string {
  const address = String(node?.marks.find(({ type }) => type.name === 'link')?.attrs.href ?? '');
  // It would become a part of the todo's name.
  return parseTodoReferenceHref(address) ? '' : address;
}

/** Also without its scheme, and when there is none. */
function isSameAddress(words: string, address: string): boolean {
  const [typed, linked] = [words, address].map((text) => normalizeLinkHref(text, { allowRelative: true }));
  return address === '' || typed === linked;
}
