/*
 * Lists a scope's quick prompts with buttons to edit and delete each, and below them the ways to
 * restore the defaults, finish or add one. It holds no state: deleting and restoring go straight
 * to the prompts object, while editing, adding and finishing are left to the parent, which changes
 * the view.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { EditIcon } from '../../icons/listIcons';
import { TrashIcon } from '../../icons/trashIcons';
import type { QuickPrompt } from '../../store/usePrefsStore';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import type { QuickPrompts } from './useQuickPrompts';

interface PromptListProps {
  readonly prompts: QuickPrompts;
  /**
   * Gets the entry as listed, id included, by which a later save finds its place.
   */
  readonly onEdit: (entry: QuickPrompt) => void;
  readonly onAdd: () => void;
  readonly onDone: () => void;
}

/**
 * Deleting and restoring may first ask the user, so a click doesn't mean that the row goes. It
 * goes once the store has changed, and stays after a no.
 */
export function PromptList({ prompts, onEdit, onAdd, onDone }: PromptListProps) {
  // The text box needs minWidth 0, or a long prompt would push the buttons out instead of being
  // cut. Restoring depends on isChanged and not on the length: when the user has deleted every
  // default, the stored list is empty, the empty line shows, and the defaults can still be brought
  // back.
  return (
    <>
      <Box sx={[thinScrollbarSx, { maxHeight: '240px' }]}>
        {prompts.list.map((entry) => (
          <Box key={entry.id} sx={{ display: 'flex', alignItems: 'center', gap: '2px', paddingY: '4px' }}>
            <Box sx={{ flex: 1, minWidth: 0 }}>
              <Typography noWrap sx={{ fontSize: '13px' }}>
                {entry.label}
              </Typography>
              <Typography noWrap sx={{ fontSize: '12px', color: 'text.secondary' }}>
                {entry.prompt}
              </Typography>
            </Box>
            <CompactIconButton
              title="编辑"
              aria-label={`编辑快捷方式：${entry.label}`}
              onClick={() => onEdit(entry)}
            >
              <EditIcon />
            </CompactIconButton>
            <CompactIconButton
              title="删除"
              tone="danger"
              aria-label={`删除快捷方式：${entry.label}`}
              onClick={() => prompts.remove(entry)}
            >
              <TrashIcon />
            </CompactIconButton>
          </Box>
        ))}
        {prompts.list.length === 0 && <Typography sx={emptySx}>还没有快捷方式</Typography>}
      </Box>
      <Box sx={{ display: 'flex', gap: '6px', marginTop: '8px' }}>
        <Button size="small" disabled={!prompts.isChanged} onClick={prompts.restoreDefaults}>
          恢复默认
        </Button>
        <Button size="small" onClick={onDone} sx={{ marginLeft: 'auto' }}>
          完成
        </Button>
        <Button size="small" variant="contained" onClick={onAdd}>
          新增
        </Button>
      </Box>
    </>
  );
}

const emptySx = { padding: '16px', fontSize: '13px', textAlign: 'center', color: 'text.secondary' } as const;
