/*
 * Shows the recognisers as tiles, with the chosen one marked as pressed and ticked. It keeps no
 * state: a click passes the provider to onChange, and the mark moves only when the parent hands
 * back a new value.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import type { SpeechSettings } from '../../../common/types/ai/speech';
import { CheckIcon } from '../../icons/actionIcons';
import { choiceFrameSx } from '../shared/choiceFrameSx';
import { Caption, CardTitle } from '../shared/texts';

/**
 * `as const` keeps each provider a literal type. As a plain string it would not be accepted by
 * onChange.
 */
const RECOGNISERS = [
  { provider: 'offline', title: '本机离线', detail: '无需密钥 · 音频留在本机' },
  { provider: 'volcengine', title: '云端识别', detail: '火山引擎 · 使用你的服务凭据' },
] as const;

interface RecogniserTilesProps {
  readonly value: SpeechSettings['provider'];
  readonly onChange: (provider: SpeechSettings['provider']) => void;
}

export function RecogniserTiles({ value, onChange }: RecogniserTilesProps) {
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '12px', marginY: '12px' }}>
      {RECOGNISERS.map(({ provider, title, detail }) => (
        <ButtonBase
          key={provider}
          data-setting-label={title}
          aria-pressed={provider === value}
          onClick={() => onChange(provider)}
          sx={[choiceFrameSx(provider === value), tileSx]}
        >
          <span>
            <CardTitle component="span" sx={{ display: 'block' }}>
              {title}
            </CardTitle>
            <Caption>{detail}</Caption>
          </span>
          {provider === value && <CheckIcon color="primary" sx={{ fontSize: '18px' }} />}
        </ButtonBase>
      ))}
    </Box>
  );
}

/**
 * Two tiles share a row from about 472px (230 + 12 + 230). In less room they wrap, and each grows
 * to the full width.
 */
const tileSx = {
  flex: '1 1 230px',
  justifyContent: 'space-between',
  padding: '14px 16px',
  textAlign: 'left',
} as const;
