/*
 * Offers preset theme colours and a free colour picker side by side. A preset is saved at once,
 * while the picker first changes only the store, so that the window previews the colour, and saves
 * when it loses focus or the user leaves. The two share the ref unsaved, which holds the colour
 * still waiting to be written. Whoever saves must empty it first, or the waiting colour could be
 * written again later.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { type RefObject, useRef } from 'react';
import { useI18n } from '../../i18n/translate';
import { useOnLeaving } from '../../store/saving/useOnLeaving';
import { useStore } from '../../store/useStore';
import { colorSwatchSx } from '../../ui/styles/settings';
import { SettingRow } from '../shared/SettingRow';
import { useSettingsPage } from '../shared/useSettingsPage';

/**
 * A preset counts as selected when its string equals the stored colour exactly, letter case
 * included. The colour is also the React key, so it must not occur twice.
 */
const PRESET_COLORS = [
  { name: '经典蓝', color: '#1976d2' },
  { name: '远黛', color: '#4F90A0' },
  { name: '松烟', color: '#5A8E72' },
  { name: '琥珀', color: '#C99151' },
  { name: '朱砂', color: '#D6604F' },
  { name: '海棠', color: '#D17B8E' },
  { name: '紫藤', color: '#8B6FD4' },
  { name: '玄铁', color: '#6B7280' },
] as const;

/**
 * The first and last stops are the same colour, so the ring closes without a seam.
 */
const WHEEL = 'conic-gradient(#e5695b, #e3b34f, #6cb777, #4fb0c6, #6f7fe0, #c973c4, #e5695b)';

export function PrimaryColorRow() {
  const { t } = useI18n();
  const { saveSetting } = useSettingsPage();
  const primaryColor = useStore((state) => state.primaryColor);
  // A ref rather than state: changing it needs no render, and a save that runs later reads the
  // newest pick instead of one captured by an earlier render.
  const unsaved = useRef<string>(undefined);
  const choose = (color: string) => {
    // Drops a colour still waiting from the picker. Otherwise a later blur or leaving could save
    // it over the preset just chosen.
    unsaved.current = undefined;
    void saveSetting('customThemeColor', color);
  };
  return (
    <SettingRow
      primary={t('settings.themeColor')}
      secondary={t('settings.themeColorDesc')}
      action={
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '10px', padding: '4px' }}>
          {PRESET_COLORS.map(({ name, color }) => (
            <Tooltip key={color} title={name}>
              <ButtonBase
                aria-pressed={color === primaryColor}
                onClick={() => choose(color)}
                sx={(theme) => swatchSx(theme, color, color === primaryColor)}
              />
            </Tooltip>
          ))}
          <ColorPicker color={primaryColor} unsaved={unsaved} />
        </Box>
      }
    />
  );
}

interface ColorPickerProps {
  readonly color: string;
  /** What was picked last, unless another colour was chosen since. */
  readonly unsaved: RefObject<string | undefined>;
}

/** The window takes each colour on the way; only the last one is saved. */
function ColorPicker({ color, unsaved }: ColorPickerProps) {
  const { saveSetting } = useSettingsPage();
  const pick = (picked: string) => {
    unsaved.current = picked;
    // Goes straight to the store, past saveSetting, because the input can report many colours
    // during one drag.
    useStore.getState().setPrimaryColor(picked);
  };
  const save = async () => {
    const picked = unsaved.current;
    // Emptied before the await, so a blur followed by leaving writes the colour once: the second
    // call finds undefined and does nothing.
    unsaved.current = undefined;
    if (picked) await saveSetting('customThemeColor', picked);
  };
  // Covers leaving while the picker still has a colour that no blur has saved.
  useOnLeaving(save);

  return (
    <Tooltip title="自定义颜色" describeChild>
      <Box sx={pickerSx}>
        <input
          type="color"
          aria-label="自定义主题颜色"
          value={color}
          onChange={(event) => pick(event.target.value)}
          onBlur={save}
        />
      </Box>
    </Tooltip>
  );
}

/**
 * The focus ring needs two selectors: a preset is itself the focused button, while the picker is a
 * box whose inner input has the focus.
 */
function swatchSx({ palette }: Theme, color: string, selected: boolean): CSSObject {
  return {
    ...colorSwatchSx({ color, selected, isDark: palette.mode === 'dark', alpha }),
    '&:has(:focus-visible), &.Mui-focusVisible': {
      outline: `2px solid ${palette.text.primary}`,
      outlineOffset: '2px',
    },
  };
}

/**
 * Starts from a plain white swatch and lays the wheel over it. The real input is transparent but
 * fills the box, so a click anywhere on the wheel opens the colour dialog.
 */
function pickerSx(theme: Theme): CSSObject {
  return {
    ...swatchSx(theme, '#ffffff', false),
    backgroundImage: WHEEL,
    '& input': { display: 'block', width: '100%', height: '100%', opacity: 0, cursor: 'pointer' },
  };
}
