/*
 * Draws the controls of one plugin according to its state: an install button while it isn't
 * installed, and otherwise its state in words, a switch and a menu for removing it. Nothing is
 * changed here. Each control passes the plugin's id to a handler of the owner, and the new state
 * comes back through the props.
 */
import Button from '@mui/material/Button';
import Switch from '@mui/material/Switch';
import Typography from '@mui/material/Typography';
import { MoreIcon } from '../../icons/listIcons';
import { CompactIconButton } from '../CompactIconButton';
import { ItemContextMenu } from '../menus/ItemContextMenu';
import { useContextMenu } from '../menus/useContextMenu';
import { type EntryHandlers, pluginDisplayName, type StoreEntry } from './storeEntries';

export interface CardControlsProps extends EntryHandlers {
  readonly plugin: StoreEntry;
  /**
   * Left out, it counts as not installed.
   */
  readonly isInstalled?: boolean;
  readonly isEnabled?: boolean;
}

/** Installs a plugin from its card, switches it on and off, removes it. */
export function CardControls({ plugin, isInstalled, isEnabled = false, ...handlers }: CardControlsProps) {
  const { pendingAction, onInstall, onEnableToggle, onUninstall } = handlers;
  const [menu, openMenu] = useContextMenu();
  // One pending action disables the controls here, so a second can't be started from them.
  const isBusy = Boolean(pendingAction);
  // Part of the accessible names below, so that the switches of several cards can be told apart.
  const name = pluginDisplayName(plugin);
  if (!isInstalled) {
    return (
      <Button variant="contained" size="small" disabled={isBusy} onClick={() => onInstall?.(plugin.id)}>
        安装
      </Button>
    );
  }

  // Handed over when the menu is opened, with the button as its anchor.
  const items = [{ label: '卸载', danger: true, onClick: () => onUninstall?.(plugin.id) }];
  return (
    <>
      <Typography variant="caption" color="textSecondary">
        {isEnabled ? '已启用' : '已停用'}
      </Typography>
      <Switch
        size="small"
        checked={isEnabled}
        disabled={isBusy}
        onChange={(_event, isChecked) => onEnableToggle?.(plugin.id, isChecked)}
        slotProps={{ input: { 'aria-label': `启用「${name}」` } }}
      />
      <CompactIconButton
        title="更多"
        aria-label={`「${name}」的更多操作`}
        disabled={isBusy}
        onClick={({ currentTarget }) => openMenu({ el: currentTarget }, items)}
      >
        <MoreIcon />
      </CompactIconButton>
      <ItemContextMenu {...menu} />
    </>
  );
}
