import Box from '@mui/material/Box';
import { alpha } from '@mui/material/styles';
import type { ReactNode } from 'react';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { parseTags } from '../../../utils/notes/tags';
import { readRecords, readText } from '../../actions/toolArguments';
import { formatRepeatText, formatTodoDue, todoDescriptions } from '../cardTexts';
import { BulletList, CardLine } from '../parts/cardParts';
import { WebHostsWarning } from '../WebHostsWarning';

export interface DraftItemProps {
  readonly item: ToolArguments;
}

export function TodoDraftItem({ item }: DraftItemProps) {
  const description = readText(item.description);
  return (
    <>
      <div>{readText(item.content)}</div>
      {description && <CardLine>{description}</CardLine>}
      <BulletList items={readRecords(item.subtasks).map(({ content }) => readText(content))} />
      <Box sx={pillsSx}>
        <MetaPill>{formatTodoDue(readText(item.due_date))}</MetaPill>
        <MetaPill>{formatRepeatText(item)}</MetaPill>
        {!!item.is_important && <MetaPill tone="error">重要</MetaPill>}
        {!!item.is_urgent && <MetaPill tone="warning">紧急</MetaPill>}
        {!!item.parent_id && <MetaPill>{`父待办 #${readText(item.parent_id)}`}</MetaPill>}
      </Box>
      <WebHostsWarning texts={todoDescriptions(item)} />
    </>
  );
}

export function NoteEditDraftItem({ item: { id, title, tags } }: DraftItemProps) {
  const names = parseTags(typeof tags === 'string' ? tags.replaceAll('，', ',') : tags);
  return (
    <>
      <div>
        <Box component="span" sx={{ marginRight: '6px', color: 'text.secondary', fontSize: '12px' }}>
          {`#${readText(id)}`}
        </Box>
        {title !== undefined && `标题改为「${readText(title) || '（空）'}」`}
      </div>
      <Box sx={pillsSx}>
        {[...new Set(names)].map((name) => (
          <MetaPill key={name}>{name}</MetaPill>
        ))}
        {tags !== undefined && names.length === 0 && <MetaPill tone="warning">清空标签</MetaPill>}
      </Box>
    </>
  );
}

function MetaPill({ tone, children }: { readonly tone?: 'error' | 'warning'; readonly children: ReactNode }) {
  if (!children) return null;
  return (
    <Box
      component="span"
      sx={({ palette }) => ({
        padding: '0 6px',
        borderRadius: '6px',
        fontSize: '11.5px',
        lineHeight: '19px',
        color: tone ? palette[tone].main : palette.text.secondary,
        backgroundColor: tone ? alpha(palette[tone].main, 0.12) : palette.action.selected,
      })}
    >
      {children}
    </Box>
  );
}

const pillsSx = { display: 'flex', flexWrap: 'wrap', gap: '4px', '&:empty': { display: 'none' } } as const;
