import Box from '@mui/material/Box';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { readText } from '../../actions/toolArguments';
import { listLostTags, readTags } from '../cardTexts';
import { MetaPill, MetaPills } from './MetaPills';
import { TodoDetails } from './TodoDetails';

export interface DraftItemProps {
  readonly item: ToolArguments;
}

export function TodoDraftItem({ item }: DraftItemProps) {
  return (
    <>
      <div>{readText(item.content)}</div>
      <TodoDetails todo={item} />
    </>
  );
}

/**
 * An undefined title or tags argument means no change and shows nothing, while an empty one is
 * announced as emptied. With new tags a and b on a note tagged b and c, the pills read a, b and 去掉
 * c.
 */
export function NoteEditDraftItem({ item }: DraftItemProps) {
  const { id, note_title, title, tags } = item;
  const names = readTags(tags);
  return (
    <>
      <div>
        <Box component="span" sx={{ marginRight: '6px', color: 'text.secondary', fontSize: '12.5px' }}>
          {note_title ? `「${readText(note_title)}」` : `#${readText(id)}`}
        </Box>
        {title !== undefined && `标题改为「${readText(title) || '（空）'}」`}
      </div>
      <MetaPills>
        {names.map((name) => (
          <MetaPill key={name}>{name}</MetaPill>
        ))}
        {tags !== undefined && names.length === 0 && <MetaPill tone="warning">清空标签</MetaPill>}
        {listLostTags(item).map((name) => (
          <MetaPill key={`- ${name}`} tone="warning">{`去掉 ${name}`}</MetaPill>
        ))}
      </MetaPills>
    </>
  );
}
