import { lazily } from '../../utils/lazily';
import { withEditor } from '../form/LazyDescriptionEditor';

/** Loaded when it is first drawn: it holds the rich-text editor, which in turn can open it. */
export const LazyTodoEditDialog = lazily(() => withEditor(import('./TodoEditDialog')), 'TodoEditDialog');
