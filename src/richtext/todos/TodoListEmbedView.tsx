import { NodeViewWrapper, type ReactNodeViewProps } from '@tiptap/react';
import { Suspense } from 'react';
import { lazily } from '../../utils/lazily';
import { textAttribute } from '../schema/attributes';
import { useSteadyHeight } from '../views/useSteadyHeight';

const TodoListContent = lazily(() => import('../../todos/embed/TodoListContent'), 'TodoListContent');

export function TodoListEmbedView({ editor, node, selected, deleteNode }: ReactNodeViewProps) {
  const title = textAttribute(node, 'title');
  const reference = textAttribute(node, 'reference');
  // Keyed by the reference, so embeds of different lists don't share a key.
  const steadyHeight = useSteadyHeight(`todo-list/${reference}`);
  const remove = () => {
    deleteNode();
    // Once the node is gone, the focus goes to the text, where typing can go on.
    editor.view.focus();
  };
  return (
    <NodeViewWrapper contentEditable={false} data-drag-handle style={{ marginBottom: '1em' }}>
      <div ref={steadyHeight}>
        <Suspense fallback={<div className="embed-card">{title}</div>}>
          <TodoListContent
            reference={reference}
            title={title}
            editable={editor.isEditable}
            selected={selected}
            onRemove={editor.isEditable ? remove : undefined}
          />
        </Suspense>
      </div>
    </NodeViewWrapper>
  );
}
