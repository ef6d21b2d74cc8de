/*
 * Shows sliders and switches for the look of the cards and reports changes along two paths. A
 * preview hands the whole changed appearance to the parent at once, while a commit sends just the
 * changed fields to the bridge. Sliders preview during the drag and commit at its end; switches do
 * both in one go. The panel keeps no state, so a control moves only when the parent passes the
 * previewed value back.
 */
import Box from '@mui/material/Box';
import Slider from '@mui/material/Slider';
import Switch from '@mui/material/Switch';
import type { ReactNode } from 'react';
import { APPEARANCE_RANGES, clickThroughActive } from '../../../common/desktopCardLook';
import type { DesktopCardAppearance, DesktopCardSettings } from '../../../common/types/widgets/desktopCard';

export interface DesktopAppearancePanelProps {
  readonly appearance: DesktopCardAppearance;
  /** Hears each move of a control, and hands it back as `appearance`. */
  readonly onPreview: (appearance: DesktopCardAppearance) => void;
  readonly dense?: boolean;
}

/** There the row would promise glass, which no window of the program can have. */
const HAS_GLASS_ROW = !/mac|win/i.test(navigator.platform);

/** The controls for the look of all cards on this computer. */
export function DesktopAppearancePanel({
  appearance,
  onPreview,
  dense = false,
}: DesktopAppearancePanelProps) {
  const { blur, blurSupported } = appearance;
  // Merges the change into the full appearance, because the receiver replaces its state with what
  // it gets. A bare `{ scale: 0.9 }` would lose the other fields, `blurSupported` among them.
  const preview = (changes: Partial<DesktopCardSettings>) => onPreview({ ...appearance, ...changes });

  // Both values are fractions and are shown in percent. The rounding matters for floating point:
  // 0.57 * 100 gives 56.99999999999999, which would otherwise be printed in full.
  const drawSlider = (name: 'opacity' | 'scale', label: string, step: number) => (
    <Row label={label}>
      <Slider
        size="small"
        {...APPEARANCE_RANGES[name]}
        step={step}
        value={appearance[name]}
        aria-label={`桌面卡片${label}`}
        onChange={(_event, value) => preview({ [name]: value })}
        onChangeCommitted={(_event, value) => commit({ [name]: value })}
        sx={{ flex: 2 }}
      />
      <Box sx={percentSx}>{Math.round(appearance[name] * 100)}%</Box>
    </Row>
  );
  // The switch shows `state.isOn` and not the stored field, since a setting can be on and yet not
  // in force.
  const drawSwitch = (name: 'blur' | 'clickThrough', label: string, state: SwitchState) => (
    <Row label={label} note={state.note}>
      <Switch
        size="small"
        checked={state.isOn}
        disabled={state.isDisabled}
        onChange={(_event, isOn) => {
          // The preview goes first, so the card changes without waiting for the bridge.
          preview({ [name]: isOn });
          commit({ [name]: isOn });
        }}
        slotProps={{ input: { 'aria-label': `桌面卡片${label}` } }}
      />
    </Row>
  );

  return (
    <Box sx={{ display: 'grid', gap: dense ? '6px' : '12px', fontSize: dense ? '12px' : '13px' }}>
      {drawSlider('opacity', '不透明度', 0.01)}
      {drawSlider('scale', '大小', 0.05)}
      {HAS_GLASS_ROW &&
        drawSwitch('blur', '玻璃效果', {
          isOn: blur,
          isDisabled: !blurSupported,
          note: blurSupported ? undefined : '需要 macOS 或 Windows 11',
        })}
      {drawSwitch('clickThrough', '点击穿透', {
        isOn: clickThroughActive(appearance),
        isDisabled: blur,
        note: blur ? '关闭玻璃效果后可用' : '鼠标点击会穿过卡片，顶部仍可拖动和设置',
      })}
    </Box>
  );
}

interface SwitchState {
  readonly isOn: boolean;
  readonly isDisabled: boolean;
  readonly note?: string;
}

/**
 * Nobody waits for the result. A rejected request is logged, and the previewed look stays as it
 * is.
 */
function commit(changes: Partial<DesktopCardSettings>): void {
  appBridge.widgets.setDesktopAppearance(changes).catch((error) => console.error(error));
}

interface RowProps {
  readonly label: string;
  readonly note?: string;
  readonly children: ReactNode;
}

function Row({ label, note, children }: RowProps) {
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '10px' }}>
      <Box sx={{ flex: 1, minWidth: '4.2em', lineHeight: 1.4 }}>
        {label}
        {note && <Box sx={{ fontSize: '11px', color: 'text.secondary' }}>{note}</Box>}
      </Box>
      {children}
    </Box>
  );
}

/**
 * A fixed width and digits of equal width keep the slider from changing its length under the
 * pointer when 99% becomes 100%.
 */
const percentSx = {
  width: '2.8em',
  textAlign: 'right',
  fontVariantNumeric: 'tabular-nums',
  color: 'text.secondary',
} as const;
