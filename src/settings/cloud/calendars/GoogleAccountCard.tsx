/*
 * Shows the state of the Google account as one of three cards: connected, waiting for the browser,
 * or ready to connect. It holds no state and reports clicks to its parent.
 */
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import Typography from '@mui/material/Typography';
import { SuccessIcon } from '../../../icons/controlIcons';
import { ActionButton } from '../../shared/ActionButton';
import { SettingsCard } from '../../shared/SettingsCard';
import { CardTitle } from '../../shared/texts';

interface GoogleAccountCardProps {
  readonly connected: boolean;
  readonly authorizing: boolean;
  readonly onConnect: () => void;
  readonly onDisconnect: () => void;
}

/**
 * Shared by both cards; the unconnected one spreads it first and then overrides the direction to a
 * column.
 */
const CARD = { display: 'flex', alignItems: 'center', gap: '12px', marginTop: '12px' } as const;

export function GoogleAccountCard({
  connected,
  authorizing,
  onConnect,
  onDisconnect,
}: GoogleAccountCardProps) {
  // Checked first, so connected wins over authorizing if both are true.
  if (connected) {
    return (
      <SettingsCard sx={CARD}>
        <SuccessIcon color="success" sx={{ fontSize: '20px' }} />
        <CardTitle sx={{ flex: 1 }}>已连接</CardTitle>
        <ActionButton color="error" onClick={onDisconnect}>
          断开连接
        </ActionButton>
      </SettingsCard>
    );
  }
  // While authorizing, the status takes the button's place, so a second authorization cannot be
  // started from here. Its role has screen readers announce the text, and the spinner is hidden
  // from them.
  return (
    <SettingsCard sx={{ ...CARD, flexDirection: 'column', paddingY: '28px' }}>
      <Typography variant="body2" color="textSecondary">
        使用 OAuth 2.0 安全授权
      </Typography>
      {authorizing ? (
        <Box role="status" sx={{ display: 'flex', alignItems: 'center', gap: '8px', minHeight: '30px' }}>
          <CircularProgress aria-hidden size={16} />
          <Typography variant="body2">授权中，请在浏览器中完成...</Typography>
        </Box>
      ) : (
        <ActionButton variant="contained" onClick={onConnect}>
          连接 Google 账号
        </ActionButton>
      )}
    </SettingsCard>
  );
}
