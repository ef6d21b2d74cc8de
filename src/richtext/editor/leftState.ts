import type { Editor } from '@tiptap/core';
import { closeHistory, history, redo, undo, undoDepth } from '@tiptap/pm/history';
import { Node } from '@tiptap/pm/model';
import { type Command, EditorState, Selection, type Transaction } from '@tiptap/pm/state';
import { Step } from '@tiptap/pm/transform';

interface LeftState {
  /** As it was before all steps. */
  readonly doc: object;
  /** Each with the caret before it. */
  readonly steps: readonly { readonly caret: object; readonly parts: readonly object[] }[];
  readonly undone: number;
  readonly caret: object;
}

const plugin = history();

/** The document of an editor, its caret and its steps, as a text: the nodes of one editor mean nothing to another. */
export function writeState({ state }: Editor): string {
  let apart = EditorState.create({ doc: state.doc, selection: state.selection, plugins: [plugin] });
  apart = apart.apply(takeHistory(apart, state));
  for (let tr = run(undo, apart); tr; tr = run(undo, apart)) apart = apart.apply(tr);
  const doc: object = apart.doc.toJSON();
  const steps: LeftState['steps'][number][] = [];
  for (let tr = run(redo, apart); tr; tr = run(redo, apart)) {
    steps.push({ caret: apart.selection.toJSON(), parts: tr.steps.map((step) => step.toJSON()) });
    apart = apart.apply(tr);
  }
  const undone = steps.length - undoDepth(state);
  return JSON.stringify({ doc, steps, undone, caret: state.selection.toJSON() } satisfies LeftState);
}

/** Puts an editor where another one was left. */
export function showState({ view, state, schema }: Editor, left: string): void {
  const { doc, steps, undone, caret }: LeftState = JSON.parse(left);
  let apart = EditorState.create({ doc: Node.fromJSON(schema, doc), plugins: [plugin] });
  for (const step of steps) {
    apart = apart.apply(closeHistory(apart.tr).setSelection(Selection.fromJSON(apart.doc, step.caret)));
    const { tr } = apart;
    for (const part of step.parts) tr.step(Step.fromJSON(schema, part));
    apart = apart.apply(tr);
  }
  for (let index = 0; index < undone; index++) apart = apart.apply(run(undo, apart) ?? apart.tr);
  apart = apart.apply(closeHistory(apart.tr));
  const selection = Selection.fromJSON(apart.doc, caret);
  view.updateState(EditorState.create({ doc: apart.doc, selection, plugins: state.plugins }));
  view.dispatch(takeHistory(view.state, apart));
}

function run(command: Command, state: EditorState): Transaction | undefined {
  let step: Transaction | undefined;
  command(state, (tr) => {
    step = tr;
  });
  return step;
}

/** For a state with the document of the other one. */
function takeHistory({ tr }: EditorState, other: EditorState): Transaction {
  const { key } = plugin.spec;
  return key ? tr.setMeta(key, { redo: false, historyState: key.getState(other) }) : tr;
}
