import type { Editor } from '@tiptap/core';
import { closeHistory, history, redo, undo } from '@tiptap/pm/history';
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

/**
 * The document of an editor, its caret and its steps, as a text: the nodes of one editor mean nothing to another. Nothing when
 * it can't be told, which must not keep the user from leaving the note.
 */
export function writeState({ state }: Editor): string | undefined {
  try {
    return JSON.stringify(describeState(state));
  } catch (error) {
    console.error('[WYSIWYGEditor] 撤销记录无法保留:', error);
    return undefined;
  }
}

function describeState(state: EditorState): LeftState {
  const fresh = EditorState.create({ doc: state.doc, selection: state.selection, plugins: [plugin] });
  const present = fresh.apply(takeHistory(fresh, state));
  const back = goAll(undo, present);
  const forth = goAll(redo, present);
  const done = back.map(({ tr }) => ({
    caret: tr.selection.toJSON(),
    parts: tr.steps.map((step, index) => step.invert(tr.docs[index] ?? tr.before).toJSON()).reverse(),
  }));
  const undone = forth.map(({ tr, caret }) => ({
    caret: caret.toJSON(),
    parts: tr.steps.map((step) => step.toJSON()),
  }));
  return {
    doc: (back.at(-1)?.tr.doc ?? state.doc).toJSON(),
    steps: [...done.reverse(), ...undone],
    undone: undone.length,
    caret: state.selection.toJSON(),
  };
}

/** To the end of the way, with the caret before each step. One whose words others have replaced since leads nowhere. */
function goAll(command: Command, start: EditorState) {
  const steps: { readonly tr: Transaction; readonly caret: Selection }[] = [];
  let state = start;
  for (let tr = run(command, state); tr; tr = run(command, state)) {
    if (tr.docChanged) steps.push({ tr, caret: state.selection });
    state = state.apply(tr);
  }
  return steps;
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
