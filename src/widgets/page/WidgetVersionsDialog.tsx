/*
 * Lists the versions of a widget in a dialog and lets the user roll back to an earlier one. The
 * list is read through `useWidgetAnswer` once the dialog is open. A rollback goes through a
 * confirmation and a request to the bridge, and it does not touch the list itself.
 */
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import List from '@mui/material/List';
import ListItem from '@mui/material/ListItem';
import ListItemText from '@mui/material/ListItemText';
import type { WidgetItem, WidgetVersion } from '../../../common/types/widgets/widget';
import { askWidgets } from '../../store/widgets/widgetActions';
import { confirmAction, notifySuccess } from '../../ui/notify/notify';
import { useWidgetAnswer, type WidgetQuestion } from '../useWidgetAnswer';
import { formatTime } from './cellTexts';
import { type Closable, ViewerDialog } from './ViewerDialog';

interface OfWidget {
  readonly widget: Pick<WidgetItem, 'id' | 'name'>;
}

const readVersions: WidgetQuestion<readonly WidgetVersion[]> = (widgets, id) => widgets.versions(id);

export function WidgetVersionsDialog({ widget, ...dialog }: Closable & OfWidget) {
  return (
    <ViewerDialog {...dialog} title="历史版本" maxWidth="xs">
      <Versions widget={widget} />
    </ViewerDialog>
  );
}

/** A rollback is a change of the widget, so the list follows it. */
function Versions({ widget }: OfWidget) {
  // Until an answer is there the list is simply empty, so the dialog opens blank.
  const versions = useWidgetAnswer(readVersions, widget.id) ?? [];
  // The first entry is taken as the current version and nothing is sorted here, so the answer has
  // to arrive with the current one in front. For the versions 3, 2, 1 the chip goes to 3, while 2
  // and 1 get a button.
  return (
    <List dense disablePadding>
      {versions.map(({ version, note, created_at }, index) => (
        <ListItem key={version} disableGutters sx={{ gap: '12px', overflowWrap: 'anywhere' }}>
          <ListItemText
            primary={`版本 ${version}${note ? ` · ${note}` : ''}`}
            secondary={formatTime(created_at)}
          />
          {index === 0 ? (
            <Chip size="small" label="当前" />
          ) : (
            <Button size="small" onClick={() => rollBack(widget, version)} sx={{ flex: 'none' }}>
              回滚
            </Button>
          )}
        </ListItem>
      ))}
    </List>
  );
}

async function rollBack({ id, name }: OfWidget['widget'], version: number): Promise<void> {
  const isConfirmed = await confirmAction({
    title: '回滚组件',
    message: `把「${name}」恢复到版本 ${version}？所有实例都会用这个版本，数据不变。`,
    confirmText: '回滚',
  });
  // A cancel stops before the request is sent, and a failed request stops before the success
  // message.
  if (isConfirmed && (await askWidgets('回滚失败', (widgets) => widgets.rollback(id, version)))) {
    notifySuccess(`已回滚到版本 ${version}`);
  }
}
