/*
 * Small controls around the whiteboard: fitting the view to its content, and showing or hiding the
 * properties panel. They keep no state of their own. Fitting goes straight to the drawing through
 * fitToContent, while the panel's buttons only call back, so the caller decides whether the panel
 * is shown.
 */
import Box from '@mui/material/Box';
import { ChevronLeftIcon } from '../../icons/controlIcons';
import { themedGlassSx } from '../../theme/glass';
import { CompactIconButton } from '../../ui/CompactIconButton';
import type { DrawingApi } from '../scene/componentScene';
import { fitToContent } from '../scene/wholeView';
import { ToolButton } from '../toolbar/ToolButton';
import { FitIcon, PanelIcon } from '../toolbar/toolIcons';

interface ZoomButtonsProps {
  readonly api: DrawingApi;
  /** Missing while the properties panel is shown. */
  readonly onExpand?: () => void;
}

/** Joins the component's zoom controls. */
export function ZoomButtons({ api, onExpand }: ZoomButtonsProps) {
  // The order of 1 puts these after siblings of the default order in a flex or grid parent.
  return (
    <Box data-board-zoom sx={{ display: 'flex', order: 1 }}>
      <ToolButton
        label="适应内容"
        tooltip="适应选中内容；未选中时显示全部"
        icon={FitIcon}
        onClick={() => fitToContent(api)}
      />
      {onExpand && (
        <ToolButton label="展开属性面板" tooltip="显示属性面板" icon={PanelIcon} onClick={onExpand} />
      )}
    </Box>
  );
}

/** The one control of a whiteboard that is only viewed. */
export function FloatingFitButton({ api }: { readonly api: DrawingApi }) {
  return (
    <CompactIconButton title="适应内容" onClick={() => fitToContent(api)} sx={floatingSx}>
      <FitIcon />
    </CompactIconButton>
  );
}

export function PanelHeader({ onCollapse }: { readonly onCollapse: () => void }) {
  return (
    <Box sx={headerSx}>
      属性
      <CompactIconButton title="收起属性面板" onClick={onCollapse}>
        <ChevronLeftIcon />
      </CompactIconButton>
    </Box>
  );
}

/**
 * The glass style is spread first, so that the values below win over it.
 */
const floatingSx = {
  ...themedGlassSx('chip', { radius: '50%' }),
  position: 'absolute',
  left: 12,
  bottom: 12,
  zIndex: 5,
  width: 32,
  height: 32,
} as const;

/**
 * Pinned to the top and both sides. Being absolute it takes up no room, so the panel's content has
 * to leave these 40 pixels free.
 */
const headerSx = {
  position: 'absolute',
  inset: '0 0 auto',
  height: 40,
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'space-between',
  padding: '0 8px 0 12px',
  borderBottom: '1px solid',
  borderColor: 'divider',
  fontSize: '13px',
  fontWeight: 600,
} as const;
