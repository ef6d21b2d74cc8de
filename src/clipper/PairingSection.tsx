/*
 * Shows the pairing code with its remaining seconds, the button that makes one, and a row for each
 * paired browser. Everything comes in through props: a code is there while `shownCode` isn't null,
 * and the callbacks ask the owner to create a code or to remove a client. No clock runs here, so
 * the seconds move only when the owner draws again.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import type { ClipperStatus, IngressClient } from '../../common/types/plugins/ingress';
import { CloseIcon } from '../icons/controlIcons';
import { ActionButton } from '../settings/shared/ActionButton';
import { SettingRow } from '../settings/shared/SettingRow';
import { SettingsSectionLabel } from '../settings/shared/SettingsSectionLabel';
import { CODE_FONT } from '../theme/codeFont';
import { CompactIconButton } from '../ui/CompactIconButton';
import { sectionCaptionSx, settingRowSx } from '../ui/styles/settings';
import type { ShownCode } from './useClipperStatus';

/**
 * The settings panel finds this section by the id to scroll to it, so the element must keep
 * carrying it.
 */
export const PAIRING_ID = 'clipper-pairing';

interface PairingSectionProps {
  readonly status: ClipperStatus;
  /**
   * Null while no code is valid. The text, the look of the button and its label all follow from
   * this.
   */
  readonly shownCode: ShownCode | null;
  readonly onCreateCode: () => void;
  readonly onRevoke: (client: IngressClient) => void;
}

/** The code for a new browser, and those that are paired. */
export function PairingSection({ status, shownCode, onCreateCode, onRevoke }: PairingSectionProps) {
  // The button is disabled only when the receiver is off and no code shows. While one shows, it
  // can be replaced by a new one.
  return (
    <Box component="section" id={PAIRING_ID}>
      <SettingsSectionLabel>配对</SettingsSectionLabel>
      <Typography variant="caption" sx={sectionCaptionSx}>
        在扩展弹窗中输入配对码。配对码 5 分钟内有效，只能使用一次。
      </Typography>
      <Box sx={settingRowSx}>
        {shownCode && <Typography sx={codeSx}>{shownCode.code}</Typography>}
        <Typography variant="body2" color="textSecondary" sx={{ flex: 1 }}>
          {shownCode ? `${shownCode.secondsLeft} 秒后失效` : '生成一个配对码，在浏览器扩展中输入完成配对'}
        </Typography>
        <ActionButton
          variant={shownCode ? 'outlined' : 'contained'}
          disabled={!shownCode && !status.running}
          onClick={onCreateCode}
        >
          {shownCode ? '重新生成' : '生成配对码'}
        </ActionButton>
      </Box>
      {status.clients.map((client) => (
        <SettingRow
          key={client.id}
          primary={client.name}
          secondary={`配对于 ${formatTime(client.createdAt)} · 最近使用 ${formatTime(client.lastUsedAt)}`}
          action={
            <>
              <Chip size="small" variant="outlined" color="success" label="已配对" />
              <CompactIconButton title="取消配对" onClick={() => onRevoke(client)}>
                <CloseIcon />
              </CompactIconButton>
            </>
          }
        />
      ))}
    </Box>
  );
}

/**
 * Times are in milliseconds. Null, as for a client that has never been used, gives a dash, and so
 * does 0.
 */
function formatTime(time: number | null): string {
  return time ? new Date(time).toLocaleString(navigator.language) : '—';
}

/**
 * `userSelect: 'all'` makes one click select the whole code.
 */
const codeSx = {
  fontFamily: CODE_FONT,
  fontSize: '30px',
  lineHeight: 1, // no higher than the button beside it, or the rows below would move as the code comes and goes
  fontWeight: 700,
  letterSpacing: '0.25em',
  userSelect: 'all',
} as const;
