/*
 * Draws the card that invites the user to set up synchronisation over WebDAV, with a short
 * explanation, a start button and a link to help on app passwords. It keeps no state and reads no
 * settings. Pressing the button calls `onStart`, and what appears next is up to the caller, which
 * also has to decide when this card is shown at all.
 */
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { CloudIcon } from '../../../../icons/cloudIcons';
import { HelpLink } from '../../../shared/HelpLink';
import { PRESET_PROVIDER_HELP_URL } from '../../../shared/helpAddresses';
import { SettingsCard } from '../../../shared/SettingsCard';
import { Caption } from '../../../shared/texts';
import { RoundBadge } from '../RoundBadge';

export function SyncOnboardingCard({ onStart }: { readonly onStart: () => void }) {
  return (
    <SettingsCard sx={{ borderStyle: 'dashed', paddingY: '40px' }}>
      <Stack spacing="14px" sx={{ alignItems: 'center', textAlign: 'center' }}>
        <RoundBadge size={56}>
          <CloudIcon sx={{ fontSize: '28px' }} />
        </RoundBadge>
        <Typography component="h4" sx={{ fontSize: '16px', fontWeight: 600 }}>
          连接云端，开始多端同步
        </Typography>
        <Typography variant="body2" color="textSecondary" sx={{ maxWidth: '420px' }}>
          通过 WebDAV 协议，把你的笔记、图片、设置和待办保存到坚果云或你自己的服务器，
          并在所有设备上保持一致。
        </Typography>
        <Button size="large" variant="contained" onClick={onStart}>
          开始配置
        </Button>
        <Caption>
          使用坚果云？<HelpLink href={PRESET_PROVIDER_HELP_URL}>查看如何生成应用密码</HelpLink>
        </Caption>
      </Stack>
    </SettingsCard>
  );
}
