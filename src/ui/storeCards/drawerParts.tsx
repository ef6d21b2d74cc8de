/*
 * Builds the button row, the permission list and the command list of an entry's drawer. Each part
 * receives the plugin together with the whole set of handlers, picks what it needs, and reports a
 * press by passing ids back to the caller. Nothing is stored here, so a button's label and
 * disabled state change only when new props arrive. The two lists render nothing when they have no
 * rows, which keeps a section title from standing alone.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import ListItemText from '@mui/material/ListItemText';
import { OpenWindowIcon } from '../../icons/controlIcons';
import { CompactIconButton } from '../CompactIconButton';
import { cardSurfaceSx } from '../styles/cards';
import { DrawerSection } from './DrawerSection';
import { describePermission } from './permissionTexts';
import { type EntryHandlers, pluginPermissionList, type StoreEntry } from './storeEntries';

export interface DrawerHandlers extends EntryHandlers {
  readonly onOpenFolder?: (id: string) => void;
  /**
   * The plugin's id comes first, then the command's. Both are strings, so the compiler won't
   * notice if they are swapped.
   */
  readonly onExecuteCommand?: (id: string, commandId: string) => void;
  /**
   * Null or undefined leaves the run buttons enabled.
   */
  readonly runningCommandId?: string | null;
}

interface PartProps extends DrawerHandlers {
  readonly plugin: StoreEntry;
}

/**
 * One pending action disables just its own button: during 'toggle' the install and uninstall
 * buttons still answer. The toggle passes on the wanted state, not the present one, so an entry
 * whose `enabled` is undefined asks for true. A handler that wasn't given makes its button do
 * nothing.
 */
export function StandardActions({
  plugin: { id, installed, enabled },
  pendingAction,
  ...handlers
}: PartProps) {
  return (
    <>
      <Button
        variant="contained"
        disabled={pendingAction === 'install'}
        onClick={() => handlers.onInstall?.(id)}
      >
        {installed ? '重新安装' : '安装插件'}
      </Button>
      <Button
        variant={enabled ? 'outlined' : 'contained'}
        color={enabled ? 'warning' : 'primary'}
        disabled={pendingAction === 'toggle'}
        onClick={() => handlers.onEnableToggle?.(id, !enabled)}
      >
        {enabled ? '禁用' : '启用'}
      </Button>
      {installed && (
        <>
          <CompactIconButton title="打开插件位置" onClick={() => handlers.onOpenFolder?.(id)}>
            <OpenWindowIcon />
          </CompactIconButton>
          <Button
            color="error"
            disabled={pendingAction === 'uninstall'}
            onClick={() => handlers.onUninstall?.(id)}
          >
            卸载
          </Button>
        </>
      )}
    </>
  );
}

export function Permissions({ plugin }: PartProps) {
  // Brings both shapes of the permission data to one list of ids, so the length check also covers
  // missing permissions and a map in which nothing is granted.
  const permissions = pluginPermissionList(plugin.permissions);
  if (permissions.length === 0) return null;
  return (
    <DrawerSection title="权限需求">
      {permissions.map((id) => (
        <ListItemText key={id} primary={id} secondary={describePermission(id)} sx={{ margin: 0 }} />
      ))}
    </DrawerSection>
  );
}

export function Commands({ plugin, runningCommandId, onExecuteCommand }: PartProps) {
  // A command without a `hidden` flag counts as visible. If all of them are hidden, the list is
  // empty and the section disappears.
  const commands = plugin.commands?.filter(({ hidden }) => !hidden) ?? [];
  if (commands.length === 0) return null;
  // A null or empty title gives way to the command's id, so a row always has something to read
  // beside its button.
  return (
    <DrawerSection title="可用命令">
      {commands.map(({ id, title, description }) => (
        <Box
          key={id}
          sx={[cardSurfaceSx, { display: 'flex', alignItems: 'center', gap: 1, padding: '6px 14px' }]}
        >
          <ListItemText primary={title || id} secondary={description} />
          <Button
            size="small"
            disabled={id === runningCommandId}
            onClick={() => onExecuteCommand?.(plugin.id, id)}
          >
            运行
          </Button>
        </Box>
      ))}
    </DrawerSection>
  );
}
