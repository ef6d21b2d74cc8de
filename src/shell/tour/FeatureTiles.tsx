/*
 * Shows a grid of short feature cards, either general ones or those made from the canvas examples.
 * `FeatureTiles` asks the core what the system can do and picks each tile's text by the answer.
 * Only a tile with an `unprotectedText` can change; the others read the same in both cases.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { CANVAS_EXAMPLES } from '../../ai/canvasExamples';
import { ZezarWhiteboardIcon } from '../../icons/appIcons';
import { MicrophoneIcon } from '../../icons/composerIcons';
import { type AppIcon, outlined } from '../../icons/createAppIcon';
import { HistoryIcon } from '../../icons/HistoryIcon';
import { useAnswer } from '../../utils/hooks/useAnswer';
import { useTourColors } from './tourColors';

interface Tile {
  /**
   * Also the React key, so it must be unique within its list.
   */
  readonly title: string;
  readonly text: string;
  readonly Icon: AppIcon;
  /** Stands in the place of `text` unless the system can keep windows out of screen captures. */
  readonly unprotectedText?: string;
}

const ShieldIcon = outlined(
  'ShieldIcon',
  'M12 3.5L19 6V11.5C19 16 16 19 12 20.5C8 19 5 16 5 11.5V6ZM9 12L11.2 14.2L15 10',
);
/**
 * The outline stays open at the bottom between x = 7.5 and 16.5, where the arrow stands.
 */
const CloudIcon = outlined(
  'CloudIcon',
  'M7.5 18.5A4.2 4.2 0 0 1 6.8 10.2A5.4 5.4 0 0 1 17.3 10.6A4 4 0 0 1 16.5 18.5M12 19V12.5M9.5 14.8L12 12.3L14.5 14.8',
);

const ONBOARDING_FEATURES: readonly Tile[] = [
  {
    title: '隐藏模式',
    text: '设置 → 通用，为窗口开启系统级内容保护。',
    unprotectedText: '当前系统不支持，窗口仍会出现在截图和屏幕共享中。',
    Icon: ShieldIcon,
  },
  { title: '离线语音', text: '下载模型后，录音在本机转成文字。', Icon: MicrophoneIcon },
  { title: '历史版本', text: '找回笔记旧内容，间隔和保留数量可调。', Icon: HistoryIcon },
  { title: '多网盘备份', text: '给笔记、历史和附件多留几份副本。', Icon: CloudIcon },
];

/**
 * Made once, when the module loads. These tiles have no `unprotectedText`, so the abilities don't
 * touch them.
 */
const CANVAS_TILES: readonly Tile[] = CANVAS_EXAMPLES.map(({ label, description }) => ({
  title: label,
  text: description,
  Icon: ZezarWhiteboardIcon,
}));

/**
 * The default `unprotectedText = text` in the loop lets one expression serve all tiles: '离线语音' has
 * a single text and shows it either way, while '隐藏模式' switches between two.
 */
export function FeatureTiles({ ofCanvas }: { readonly ofCanvas: boolean }) {
  const { accent } = useTourColors();
  // As long as there is no answer, `?.` gives undefined and the tile shows `unprotectedText`. So
  // protection is promised only once the system has reported it.
  const abilities = useAnswer(() => appBridge.system.getAbilities(), { failure: '读取系统能力失败' });
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: '8px', marginTop: '14px' }}>
      {(ofCanvas ? CANVAS_TILES : ONBOARDING_FEATURES).map(
        ({ title, text, unprotectedText = text, Icon }) => (
          <Box key={title} sx={{ padding: '10px', border: `1px dashed ${accent}66`, borderRadius: '12px' }}>
            <Typography sx={titleSx}>
              <Icon sx={{ fontSize: '18px', color: accent }} />
              {title}
            </Typography>
            <Typography sx={textSx}>{abilities?.contentProtection ? text : unprotectedText}</Typography>
          </Box>
        ),
      )}
    </Box>
  );
}

/**
 * Used by the component above, which works because it reads the styles when it renders, after the
 * whole module has run.
 */
const titleSx = {
  display: 'flex',
  alignItems: 'center',
  gap: '6px',
  fontSize: '13px',
  fontWeight: 600,
} as const;
const textSx = { marginTop: '4px', fontSize: '12px', lineHeight: 1.55, color: 'text.secondary' } as const;
