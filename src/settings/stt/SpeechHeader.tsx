/*
 * Draws the head of the speech tab: a sound wave for decoration, a heading and the main switch.
 * The switch shows `enabled` and reports a click through onToggle, so it turns only when the
 * parent passes the new value.
 */
import Box from '@mui/material/Box';
import Switch from '@mui/material/Switch';
import Typography from '@mui/material/Typography';
import { SettingsCard } from '../shared/SettingsCard';
import { Caption } from '../shared/texts';

/**
 * Each bar is centred in a height of 32: one of height 10 starts at y = 11. The thirteenth starts
 * at x = 72 and is 3 wide, so it ends at 75, the width of the viewBox; another bar would need a
 * wider one.
 */
const BARS = [10, 18, 28, 16, 32, 22, 12, 26, 18, 8, 16, 24, 12].map((height, index) => ({
  x: index * 6,
  y: (32 - height) / 2,
  height,
  opacity: 0.4 + 0.25 * (index % 3),
}));

interface SpeechHeaderProps {
  readonly enabled: boolean;
  readonly onToggle: (isOn: boolean) => void;
}

export function SpeechHeader({ enabled, onToggle }: SpeechHeaderProps) {
  return (
    <SettingsCard sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '12px 16px' }}>
      <Box
        component="svg"
        aria-hidden
        viewBox="0 0 75 32"
        sx={{ width: 75, height: 32, color: 'iconAccent' }}
      >
        {BARS.map((bar) => (
          <rect key={bar.x} {...bar} width={3} rx={1.5} fill="currentColor" />
        ))}
      </Box>
      <Typography component="h2" sx={{ fontSize: '17px', fontWeight: 650 }}>
        让声音，成为文字。
      </Typography>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px', marginLeft: 'auto' }}>
        <Caption>{enabled ? '已开启' : '未开启'}</Caption>
        <Switch
          checked={enabled}
          onChange={(_event, isOn) => onToggle(isOn)}
          slotProps={{ input: { role: 'switch', 'aria-label': '启用语音转文字' } }}
        />
      </Box>
    </SettingsCard>
  );
}
