import { NodeViewWrapper, type ReactNodeViewProps } from '@tiptap/react';
import { Suspense } from 'react';
import { lazily } from '../../utils/lazily';
import { textAttribute } from '../schema/attributes';

const TodoListContent = lazily(() => import('../../todos/embed/TodoListContent'), 'TodoListContent');

export function TodoListEmbedView({ editor, node, selected, deleteNode }: ReactNodeViewProps) {
  const title = textAttribute(node, 'title');
  const remove = () => {
    deleteNode();
    editor.view.focus();
  };
  return (
    <NodeViewWrapper contentEditable={false} data-drag-handle style={{ marginBottom: '1em' }}>
      <Suspense fallback={<div className="embed-card">{title}</div>}>
        <TodoListContent
          reference={textAttribute(node, 'reference')}
          title={title}
          editable={editor.isEditable}
          selected={selected}
          onRemove={editor.isEditable ? remove : undefined}
        />
      </Suspense>
    </NodeViewWrapper>
  );
}
