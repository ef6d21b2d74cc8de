import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import type { SpeechSettings } from '../../../common/types/speech';
import { CheckIcon } from '../../icons/actionIcons';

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
          sx={tileSx}
        >
          <span>
            <Typography component="span" sx={{ display: 'block', fontSize: '14px', fontWeight: 600 }}>
              {title}
            </Typography>
            <Typography variant="caption" color="textSecondary">
              {detail}
            </Typography>
          </span>
          {provider === value && <CheckIcon color="primary" sx={{ fontSize: '18px' }} />}
        </ButtonBase>
      ))}
    </Box>
  );
}

function tileSx({ palette }: Theme): CSSObject {
  return {
    flex: '1 1 230px',
    justifyContent: 'space-between',
    padding: '14px 16px',
    border: `1px solid ${palette.divider}`,
    borderRadius: '12px',
    textAlign: 'left',
    transition: 'background-color 160ms ease, border-color 160ms ease',
    '&:hover': { backgroundColor: palette.action.hover },
    '&[aria-pressed="true"]': {
      borderColor: alpha(palette.primary.main, 0.5),
      backgroundColor: alpha(palette.primary.main, 0.08),
    },
    '&.Mui-focusVisible': { outline: `2px solid ${palette.primary.main}` },
  };
}
