import { Extension, isNodeActive } from '@tiptap/core';
import type { Selection } from '@tiptap/pm/state';
import { withoutTags } from './calloutTags';
import { clearFormat } from './clearFormat';
import { leaveLineBelow } from './leaveLineBelow';
import { leaveTaskInQuote } from './leaveTaskInQuote';
import { partLines } from './partLines';
import { refuseInCell } from './refuseInCell';
import { toggleList } from './toggleList';
import { findQuotable, wrapInCallout, wrapInQuote } from './wrapInQuote';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    blockTools: {
      /** Makes a callout of the selected blocks. The placeholder stands in an empty one. */
      wrapInCallout: (type: string, placeholder?: string) => ReturnType;
      clearFormat: () => ReturnType;
    };
  }
}

/**
 * What changes whole blocks. The toolbar, the context menu, "/" and the keys all run these commands, some of which take the
 * place of the framework's own: those know only a selection within one block or list.
 */
export const blockTools = Extension.create({
  name: 'blockTools',
  addCommands: () => ({
    toggleList:
      (...kind) =>
      (props) =>
        !refuseInCell(props) && toggleList(...kind)(props),
    toggleHeading: (attributes) => (props) => {
      const { tr, dispatch, chain } = props;
      if (refuseInCell(props)) return false;
      if (dispatch) partLines(tr, 'each');
      if (dispatch) leaveTaskInQuote(props);
      return chain().toggleNode('heading', 'paragraph', attributes).run();
    },
    setParagraph: () => (props) => {
      const { tr, dispatch, state, chain } = props;
      if (dispatch) leaveLineBelow(tr);
      // The words of an item are a paragraph already.
      const isText = state.tr.selection.$from.parent.type.name === 'paragraph';
      if (
        isText &&
        isOneLevel(tr.selection) &&
        ['taskItem', 'listItem'].some((item) => leaveTaskInQuote(props, item))
      )
        return true;
      return withoutTags(tr, () => chain().setNode('paragraph').run());
    },
    setBlockquote: () => (props) => {
      const { tr, dispatch } = props;
      if (refuseInCell(props)) return false;
      if (dispatch && !tr.selection.empty) partLines(tr, 'together');
      const range = findQuotable(tr.selection);
      if (range && dispatch) wrapInQuote(tr, range);
      return range !== undefined;
    },
    toggleBlockquote:
      () =>
      ({ tr, dispatch, state, commands, chain }) => {
        if (!isNodeActive(state, 'blockquote')) return commands.setBlockquote();
        if (dispatch) leaveLineBelow(tr);
        return withoutTags(tr, () => chain().unsetBlockquote().run());
      },
    wrapInCallout:
      (type, placeholder = '') =>
      (props) => {
        const { tr, dispatch } = props;
        if (refuseInCell(props)) return false;
        if (dispatch && !tr.selection.empty) partLines(tr, 'together');
        const range = findQuotable(tr.selection);
        if (range && dispatch) wrapInCallout(tr, range, type, placeholder);
        return range !== undefined;
      },
    clearFormat: () => (props) => withoutTags(props.tr, () => clearFormat(props)),
  }),
});

/** Selected items below others would stay in a list where those leave theirs. */
function isOneLevel({ $from, $to }: Selection): boolean {
  let isOne = true;
  $from.doc.nodesBetween($from.pos, $to.pos, (node, position) => {
    if (node.isTextblock) isOne &&= $from.doc.resolve(position).depth === $from.depth - 1;
  });
  return isOne;
}
