/*
 * Draws one texture as a toggle button, with a preview strip above its name, its detail and a
 * check mark when selected. It holds no state: the parent decides what is selected, and a click
 * only calls onChoose. The preview uses the theme's current primary colour and light or dark mode,
 * but a fixed strength of 1, so it doesn't move with the strength slider.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import { type CSSObject, type Theme, useTheme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { CheckIcon } from '../../icons/actionIcons';
import { type TexturePreset, textureBackgroundStyle } from '../../theme/textures';
import { Caption } from '../shared/texts';

interface TextureCardProps {
  readonly texture: TexturePreset;
  readonly selected: boolean;
  readonly onChoose: () => void;
}

export function TextureCard({ texture: { id, name, detail }, selected, onChoose }: TextureCardProps) {
  const { palette } = useTheme();
  return (
    <ButtonBase aria-label={`使用${name}纹理`} aria-pressed={selected} onClick={onChoose} sx={cardSx}>
      <Box
        sx={{ height: '64px' }}
        style={textureBackgroundStyle(id, palette.primary.main, 1, palette.mode)}
      />
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px', padding: '8px 12px' }}>
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <Typography sx={{ fontSize: '13px', fontWeight: 600 }}>{name}</Typography>
          <Caption component="div">{detail}</Caption>
        </Box>
        {selected && <CheckIcon color="primary" sx={{ fontSize: '18px' }} />}
      </Box>
    </ButtonBase>
  );
}

/**
 * ButtonBase centres its content in a row, so the layout is turned into a stretched column. Hidden
 * overflow clips the preview to the round corners. The selected border hangs on aria-pressed, so
 * removing that attribute would also remove the highlight.
 */
function cardSx({ palette }: Theme): CSSObject {
  return {
    flexDirection: 'column',
    alignItems: 'stretch',
    justifyContent: 'start',
    overflow: 'hidden',
    textAlign: 'left',
    border: `1px solid ${palette.divider}`,
    borderRadius: '12px',
    '&:hover': { backgroundColor: palette.action.hover },
    '&[aria-pressed="true"]': { borderColor: palette.primary.main },
    '&.Mui-focusVisible': { outline: `2px solid ${palette.primary.main}`, outlineOffset: '2px' },
  };
}
