import { Extension } from '@tiptap/core';
import { isHistoryTransaction } from '@tiptap/pm/history';
import { Plugin, type Transaction } from '@tiptap/pm/state';

/** Marks what follows from things outside the document, and so may be added to an undo. It must leave all positions as they are. */
export const MAY_FOLLOW_UNDO = 'mayFollowUndo';

/**
 * Undo and redo lead to a document that has stood there, in which nothing needs to be put right. The history expects that,
 * too: of what is appended to a step, only one of its two branches hears.
 */
export const exactSteps = Extension.create<unknown, { dispatched?: Transaction }>({
  name: 'exactSteps',
  addStorage: () => ({}),

  dispatchTransaction({ transaction, next }) {
    this.storage.dispatched = transaction;
    next(transaction);
  },

  addProseMirrorPlugins() {
    const isAppendedToStep = (tr: Transaction) => {
      const { dispatched } = this.storage;
      return dispatched !== undefined && tr !== dispatched && isHistoryTransaction(dispatched);
    };
    return [
      new Plugin({
        filterTransaction: (tr) =>
          !tr.docChanged || tr.getMeta(MAY_FOLLOW_UNDO) === true || !isAppendedToStep(tr),
      }),
    ];
  },
});
