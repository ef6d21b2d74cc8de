/*
 * Shows the program's version with the state of its updates. `resolveUpdateStatus` reduces the
 * update info to one key, a text and a colour, and that key picks both the icon and the button, so
 * the two cannot disagree. The card keeps no state: the switch and the check button report to the
 * owner, whose new props bring the result.
 */
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import Switch from '@mui/material/Switch';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import type { ReactElement } from 'react';
import { ArrowDownIcon, RegenerateIcon } from '../../icons/assistantIcons';
import { SuccessIcon, WarningIcon } from '../../icons/controlIcons';
import type { AppUpdateInfo } from '../../store/main/appUpdates';
import { ActionButton } from '../shared/ActionButton';
import { openAddress } from '../shared/helpAddresses';
import { SettingsCard } from '../shared/SettingsCard';
import { CardTitle } from '../shared/texts';
import { resolveUpdateStatus, type UpdateStatus } from './resolveUpdateStatus';

interface UpdateStatusCardProps {
  readonly version: string;
  readonly info: AppUpdateInfo;
  readonly managedByStore?: boolean;
  readonly autoCheck: boolean;
  readonly onAutoCheckChange: (isOn: boolean) => void;
  readonly onCheck: () => void;
}

/**
 * Typed by the status keys, so a new status without an icon does not compile.
 */
const ICONS: Readonly<Record<UpdateStatus['key'], ReactElement>> = {
  store: <SuccessIcon />,
  checking: <CircularProgress size={20} color="inherit" aria-label="正在检查更新" />,
  update: <ArrowDownIcon />,
  error: <WarningIcon />,
  latest: <SuccessIcon />,
  idle: <RegenerateIcon />,
};

/** The version, how the last check for a newer one went, and the one thing to do about it. */
export function UpdateStatusCard(props: UpdateStatusCardProps) {
  const { version, info, managedByStore = false, autoCheck, onAutoCheckChange, onCheck } = props;
  const { key, text, color } = resolveUpdateStatus(info, managedByStore);
  // The status text stays on one line and is cut off when too long, for which its box needs
  // `minWidth: 0`; the tooltip has it in full. `describeChild` makes the tooltip a description and
  // not the name of the text. An empty version leaves out the "v" too. A store build gets no
  // switch for the automatic check.
  return (
    <SettingsCard
      sx={{ boxSizing: 'border-box', width: '100%', maxWidth: '460px', padding: 0, textAlign: 'left' }}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px', padding: '16px' }}>
        <Box sx={(theme) => tileSx(theme, color)}>{ICONS[key]}</Box>
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <CardTitle>Zezar {version && `v${version}`}</CardTitle>
          <Tooltip title={text} describeChild>
            <Typography
              role="status"
              component="div"
              variant="caption"
              noWrap
              color={key === 'update' ? 'primary' : 'textSecondary'}
            >
              {text}
            </Typography>
          </Tooltip>
        </Box>
        <UpdateAction status={key} downloadUrl={info.downloadUrl} onCheck={onCheck} />
      </Box>
      {!managedByStore && (
        <Box component="label" sx={autoCheckSx}>
          启动时自动检查更新
          <Switch
            checked={autoCheck}
            onChange={(_event, isOn) => onAutoCheckChange(isOn)}
            slotProps={{ input: { role: 'switch' } }}
          />
        </Box>
      )}
    </SettingsCard>
  );
}

interface UpdateActionProps {
  readonly status: UpdateStatus['key'];
  readonly downloadUrl: string;
  readonly onCheck: () => void;
}

/**
 * The store and a found update have buttons of their own. The four other states share the check
 * button, which is disabled during a check so that it cannot start a second one.
 */
function UpdateAction({ status, downloadUrl, onCheck }: UpdateActionProps) {
  if (status === 'store') {
    return (
      <ActionButton onClick={() => appBridge.system.openSystemPage('store-updates')}>打开商店</ActionButton>
    );
  }
  if (status === 'update') {
    return (
      <ActionButton
        variant="contained"
        startIcon={<ArrowDownIcon />}
        onClick={() => openAddress(downloadUrl)}
      >
        前往下载
      </ActionButton>
    );
  }
  // The arrow function keeps the click event from reaching `onCheck`, which takes no arguments.
  return (
    <ActionButton disabled={status === 'checking'} onClick={() => onCheck()}>
      {status === 'error' ? '重试' : '检查更新'}
    </ActionButton>
  );
}

function tileSx({ palette }: Theme, role: UpdateStatus['color']): CSSObject {
  // `alpha` calculates with a real colour, so the value is taken from the palette and not given as
  // a path such as "text.secondary". A status without a colour gets the grey of secondary text.
  const color = role ? palette[role].main : palette.text.secondary;
  return {
    display: 'grid',
    placeItems: 'center',
    flex: 'none',
    width: '40px',
    height: '40px',
    borderRadius: '10px',
    color,
    backgroundColor: alpha(color, 0.12),
  };
}

/**
 * Used on a label element around the switch, so a click on the words toggles it too.
 */
const autoCheckSx = {
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'space-between',
  padding: '10px 16px',
  borderTop: 1,
  borderColor: 'divider',
  fontSize: '13px',
} as const;
