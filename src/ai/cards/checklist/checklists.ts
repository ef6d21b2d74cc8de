import type { ComponentType } from 'react';
import { describeSourceNote } from '../../../../common/chat/quoteRecord';
import type { ActionOverrides } from '../../../../common/types/ai/actionExecution';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { type DraftItemProps, NoteEditDraftItem, TodoDraftItem } from './draftItems';

/** A proposal of several things, among which the user chooses. */
export interface Checklist {
  /** The argument that lists them, and under which the choice is sent. */
  readonly field: keyof ActionOverrides;
  readonly header: (count: number) => string;
  readonly intro?: (args: ToolArguments) => unknown;
  /** What the yes does beyond the items. */
  readonly effect?: (args: ToolArguments) => string;
  readonly submit: (count: number) => string;
  readonly Item: ComponentType<DraftItemProps>;
}

/** By tool. */
export const CHECKLISTS: Readonly<Record<string, Checklist>> = {
  create_todos: {
    field: 'todos',
    header: (count) => `新建 ${count} 条待办`,
    intro: (args) => args.intro,
    effect: describeSourceNote,
    submit: (count) => `添加 ${count} 条`,
    Item: TodoDraftItem,
  },
  edit_notes: {
    field: 'edits',
    header: (count) => `整理 ${count} 篇笔记`,
    submit: (count) => `应用 ${count} 处`,
    Item: NoteEditDraftItem,
  },
};
