/*
 * Lets the user choose between no background, a texture and a wallpaper, and shows the controls
 * that belong to the choice. The mode and the actions come from one useBackground call here, which
 * hands them down to the texture cards or the wallpaper panel. The strength slider goes its own
 * way: it reads and writes patternOpacity in the store and saves it through the bridge. Both
 * texture and wallpaper use that one number, each with its own range.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { requireData } from '../../api/requireData';
import { useStore } from '../../store/useStore';
import { BACKGROUND_TEXTURES, resolveTexturePreset } from '../../theme/textures';
import { reportFailure } from '../../ui/notify/notify';
import { clamp } from '../../utils/clamp';
import { SegmentsRow } from '../shared/choiceRows';
import { PercentSlider } from '../shared/PercentSlider';
import { SettingRow } from '../shared/SettingRow';
import { SettingsCard } from '../shared/SettingsCard';
import { Caption } from '../shared/texts';
import { TextureCard } from './TextureCard';
import { useBackground } from './useBackground';
import { WallpaperPanel } from './WallpaperPanel';

/**
 * The values are the modes that useBackground derives and accepts, so a new one needs a branch
 * there as well as a panel here.
 */
const MODES = [
  { value: 'none', label: '无背景' },
  { value: 'pattern', label: '材质纹理' },
  { value: 'wallpaper', label: '自定义壁纸' },
] as const;

/**
 * The keys are the modes other than 'none', which is why the slider row is drawn only after that
 * mode is ruled out. A texture may go up to 2, a wallpaper only up to 1.
 */
const INTENSITIES = {
  pattern: { label: '纹理强度', hint: '提高强度会让材质肌理更明显。', min: 0.2, max: 2 },
  wallpaper: { label: '壁纸显现', hint: '降低显现能减少干扰，适合文字阅读。', min: 0.15, max: 1 },
} as const;

export function BackgroundRow() {
  const background = useBackground();
  const { mode } = background;
  return (
    <>
      <SegmentsRow
        primary="主题壁纸"
        secondary="把背景模式拆开管理，纹理和照片壁纸分别预览与调节，减少误操作"
        options={MODES}
        value={mode}
        onChange={background.changeBackgroundMode}
      >
        {mode === 'none' && (
          <SettingsCard>
            <Typography variant="body2">当前不使用背景</Typography>
            <Caption component="div">适合专注写作。若想增强个性化，可以切换到材质纹理或自定义壁纸。</Caption>
          </SettingsCard>
        )}
        {mode === 'pattern' && (
          <Box
            sx={{
              display: 'grid',
              gap: '12px',
              gridTemplateColumns: { xs: 'repeat(2, 1fr)', md: 'repeat(3, 1fr)' },
            }}
          >
            {BACKGROUND_TEXTURES.map((texture) => (
              <TextureCard
                key={texture.id}
                texture={texture}
                selected={resolveTexturePreset(background.pattern) === texture.id}
                onChoose={() => background.applyBackgroundPattern(texture.id)}
              />
            ))}
          </Box>
        )}
        {mode === 'wallpaper' && (
          <WallpaperPanel
            address={background.wallpaper}
            isChoosing={background.isChoosing}
            onChoose={background.chooseWallpaper}
            onRemove={background.removeWallpaper}
          />
        )}
      </SegmentsRow>
      {mode !== 'none' && <IntensityRow {...INTENSITIES[mode]} />}
    </>
  );
}

function IntensityRow({ label, hint, min, max }: (typeof INTENSITIES)[keyof typeof INTENSITIES]) {
  // The number may have been set under the other mode, so it is clamped for display. A texture
  // strength of 1.6 stands at 1 once a wallpaper is shown, while the store keeps 1.6 until the
  // slider is moved.
  const intensity = useStore((state) => state.patternOpacity);
  // Dragging calls this alone, so the background follows the slider without a write for each step.
  const show = useStore((state) => state.setPatternOpacity);
  // Runs when the slider commits a value. The store is set first, and a failed write is reported
  // without putting the earlier strength back.
  const save = (value: number) => {
    show(value);
    appBridge.settings
      .set('patternOpacity', value)
      .then((answer) => requireData(answer, ''))
      .catch((error) => reportFailure(error, '保存设置'));
  };
  return (
    <SettingRow
      primary={label}
      secondary={hint}
      action={
        <PercentSlider
          label={label}
          value={clamp(intensity, 0, max)}
          min={min}
          max={max}
          step={0.05}
          onChange={show}
          onCommit={save}
        />
      }
    />
  );
}
