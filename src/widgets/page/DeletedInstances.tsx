/*
 * Draws a collapsible list of deleted instances, with the time of deletion and a restore button in
 * each row. Its only state is whether the list is open. Restoring just sends a request, so a row
 * disappears when the caller passes a new list and not through the click itself.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import List from '@mui/material/List';
import ListItem from '@mui/material/ListItem';
import ListItemText from '@mui/material/ListItemText';
import { useState } from 'react';
import type { WidgetInstance } from '../../../common/types/widgets/widget';
import { ChevronDownIcon, ChevronRightIcon } from '../../icons/controlIcons';
import { askWidgets } from '../../store/widgets/widgetActions';
import { formatTime } from './cellTexts';

/** The instances that can still be brought back. */
export function DeletedInstances({ instances }: { readonly instances?: readonly WidgetInstance[] | null }) {
  // This has to stand above the early return, since hooks must run in the same order at each
  // render. The flag therefore also survives a time in which the list is empty.
  const [isOpen, setIsOpen] = useState(false);
  // A missing list and an empty one are treated alike, so the caller can pass an answer that has
  // not arrived yet.
  if (!instances?.length) return null;
  return (
    <Box sx={{ marginTop: '24px', maxWidth: '380px' }}>
      <Button
        size="small"
        aria-expanded={isOpen}
        startIcon={isOpen ? <ChevronDownIcon /> : <ChevronRightIcon />}
        onClick={() => setIsOpen(!isOpen)}
        sx={{ color: 'text.secondary' }}
      >
        {`最近删除（${instances.length}）`}
      </Button>
      {isOpen && (
        <List dense disablePadding>
          {instances.map(({ id, name, deletedAt }) => (
            <ListItem key={id} sx={{ gap: '12px', overflowWrap: 'anywhere' }}>
              <ListItemText primary={name} secondary={`删除于 ${formatTime(deletedAt)}`} />
              <Button
                size="small"
                onClick={() => askWidgets('恢复失败', (widgets) => widgets.restoreInstance(id))}
              >
                恢复
              </Button>
            </ListItem>
          ))}
        </List>
      )}
    </Box>
  );
}
