/*
 * Lays out the details behind the cloud button: a heading with the button that starts a pass, then
 * a row for each module or a note that none is switched on. Modules, anchor and handlers all come
 * from the parent, so nothing here can get out of step with the button in the title bar.
 */
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import { Fragment } from 'react';
import { useI18n } from '../../i18n/translate';
import { CloudOffIcon, SyncIcon } from '../../icons/cloudIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { InfoPopover } from '../../ui/InfoPopover';
import { ModuleRow } from './ModuleRow';
import type { SyncModules } from './modules';

interface SyncStatusPopoverProps {
  /** Open while there is one. */
  readonly anchor: Element | null;
  /**
   * Empty when nothing is switched on, which shows the placeholder and disables the button.
   */
  readonly modules: SyncModules;
  /**
   * Starts a pass for all listed modules, not for a single row.
   */
  readonly onSync: () => void;
  readonly onClose: () => void;
}

export function SyncStatusPopover({ anchor, modules, onSync, onClose }: SyncStatusPopoverProps) {
  const { t } = useI18n();
  // Serves both as the visible heading and as the dialog's accessible name.
  const title = t('cloudSync.syncStatus');
  return (
    <InfoPopover
      open={anchor !== null}
      anchorEl={anchor}
      onClose={onClose}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
      transformOrigin={{ vertical: 'top', horizontal: 'right' }}
      slotProps={{ paper: { role: 'dialog', 'aria-label': title, sx: paperSx } }}
    >
      <Box sx={headerSx}>
        {title}
        <CompactIconButton
          title={t('cloudSync.syncNow')}
          disabled={modules.length === 0 || modules.some(({ syncing }) => syncing)}
          onClick={onSync}
        >
          <SyncIcon />
        </CompactIconButton>
      </Box>
      {modules.map((module, index) => (
        <Fragment key={module.name}>
          {module.name === 'todos' && index > 0 && <Divider sx={{ marginY: '4px' }} />}
          <ModuleRow module={module} />
        </Fragment>
      ))}
      {modules.length === 0 && (
        <Box sx={emptySx}>
          <CloudOffIcon sx={{ fontSize: '40px', color: 'text.disabled' }} />
          {t('cloudSync.noModulesEnabled')}
        </Box>
      )}
    </InfoPopover>
  );
}

/**
 * The height is bound to the window, so the popover stays within a low one.
 */
const paperSx = { width: 340, maxHeight: '70vh', marginTop: '6px', padding: '10px 14px' } as const;

const headerSx = {
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'space-between',
  marginBottom: '4px',
  fontSize: '13px',
  fontWeight: 600,
} as const;

const emptySx = {
  display: 'grid',
  justifyItems: 'center',
  gap: '8px',
  padding: '16px 0 20px',
  fontSize: '13px',
  color: 'text.secondary',
} as const;
