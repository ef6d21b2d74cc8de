import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { parseTags } from '../../../utils/notes/tags';
import { readRecords, readText } from '../../actions/toolArguments';
import { formatRepeatText, formatTodoDue, todoDescriptions } from '../cardTexts';
import { BulletList, CardLine } from '../parts/cardParts';
import { WebHostsWarning } from '../WebHostsWarning';
import { MetaPill, MetaPills } from './MetaPills';

/** Everything that a new todo will hold beside its words. */
export function TodoDetails({ todo }: { readonly todo: ToolArguments }) {
  return (
    <>
      <TodoFields todo={todo} />
      <BulletList
        items={readRecords(todo.subtasks).map((subtask) => (
          <>
            {readText(subtask.content)}
            <TodoFields todo={subtask} />
          </>
        ))}
      />
      <WebHostsWarning texts={todoDescriptions(todo)} />
    </>
  );
}

/**
 * Absent dates and repeat rules come back as empty strings, and MetaPill drops those, so only the
 * flags and the parent need conditions here. Tags are made unique because each one is a React key.
 */
function TodoFields({ todo }: { readonly todo: ToolArguments }) {
  const description = readText(todo.description);
  // Without a parent text the id stands in, as in #12. A bare # is never shown, as the pill
  // requires a parent_id.
  const parent = readText(todo.parent_content) || `#${readText(todo.parent_id)}`;
  return (
    <>
      {description && <CardLine>{description}</CardLine>}
      <MetaPills>
        <MetaPill>{formatTodoDue(readText(todo.due_date))}</MetaPill>
        <MetaPill>{formatRepeatText(todo)}</MetaPill>
        {!!todo.is_important && <MetaPill tone="error">重要</MetaPill>}
        {!!todo.is_urgent && <MetaPill tone="warning">紧急</MetaPill>}
        {!!todo.parent_id && <MetaPill>{`父待办 ${parent}`}</MetaPill>}
        {[...new Set(parseTags(readText(todo.tags)))].map((tag) => (
          <MetaPill key={tag}>{`标签 ${tag}`}</MetaPill>
        ))}
      </MetaPills>
    </>
  );
}
