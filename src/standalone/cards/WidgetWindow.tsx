/*
 * Shows one widget instance in its own window, either as a desktop card or as a plain window. The
 * size picks a set of measures, and the same strip height is both drawn and used to fit the
 * window. For click-through, the look hook asks the widget through the frame's handle what lies
 * under the pointer, and the widget's answer returns as a `pointer` event. Title and icon appear
 * once the instance has been found.
 */
import Box from '@mui/material/Box';
import { useEffect, useRef, useState } from 'react';
import { inOneLine } from '../../../common/cutText';
import type { DesktopCardSize } from '../../../common/types/widgets/desktopCard';
import type { WidgetSize } from '../../../common/types/widgets/widget';
import { oneLineSx } from '../../home/card/pieces';
import { useInstanceLookup } from '../../home/data/useInstanceLookup';
import { outlined } from '../../icons/createAppIcon';
import { WidgetIconByName } from '../../icons/widgetIconNames';
import { widgetInstanceLabel } from '../../store/widgets/widgetLinks';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import type { WidgetFrameHandle } from '../../widgets/frame/frameTypes';
import { WidgetFrame } from '../../widgets/frame/WidgetFrame';
import { CardButton } from './CardButton';
import { DesktopCardControls, PlainWindowControls } from './CardControls';
import { CardSurface, HIDDEN_SCROLLBAR } from './CardSurface';
import { ROOM_FOR_PANEL } from './DesktopAppearanceButton';
import { useAutoFitHeight } from './useAutoFitHeight';
import { useDesktopAppearance } from './useDesktopAppearance';

const ExpandIcon = outlined('ExpandIcon', 'M14 5H19V10M19 5L13.5 10.5M10 19H5V14M5 19L10.5 13.5');
const CollapseIcon = outlined('CollapseIcon', 'M19 10H14V5M14 10L19.5 4.5M5 14H10V19M10 14L4.5 19.5');

/**
 * The compact limits fit together: a frame at its cap of 860, 10 px of bottom padding, the strip
 * of 26 and 1 spare pixel make 897 at full scale, just under the 900 that `wantedHeight` allows.
 * Raising one of them can make the card scroll. The medium form isn't fitted, so its cap may be
 * far higher.
 */
const FORMS = {
  compact: {
    stripHeight: 26,
    iconSize: 14,
    surface: 'dashboard',
    maxHeight: 860,
    titleSx: { fontSize: '12px', color: 'text.secondary' },
    bodySx: HIDDEN_SCROLLBAR,
    padding: '0 12px 10px',
  },
  medium: {
    stripHeight: 32,
    iconSize: 16,
    surface: 'window',
    maxHeight: 4000,
    titleSx: { fontSize: '13px', borderBottom: 1, borderColor: 'divider' },
    bodySx: { ...thinScrollbarSx, scrollbarGutter: 'auto' },
    padding: '10px 12px',
  },
} as const;

const CONTROL_SIZE = 15;

interface WidgetWindowProps {
  readonly instanceId: string;
  readonly size: DesktopCardSize;
  /** A card on the desktop, and not the plain window that a note opens. */
  readonly desktop: boolean;
  readonly cardKey: string;
  readonly layer: string | null;
}

/** One instance in a small window of its own. */
export function WidgetWindow({ instanceId, size, desktop, cardKey, layer }: WidgetWindowProps) {
  // Shared by two users: `WidgetFrame` fills it, and the look hook reads it at the moment it has
  // to probe the pointer.
  const frame = useRef<WidgetFrameHandle>(null);
  const content = useRef<HTMLDivElement>(null);
  // Hooks can't be called conditionally, so a plain window calls this too. With `desktop` false it
  // neither asks for the appearance nor subscribes to it, and `CardSurface` gets no look.
  const look = useDesktopAppearance(desktop, frame);
  const { title, manifest } = useWindowTitle(instanceId);
  // Makes the content at least as high as the open panel needs. Only a compact desktop card turns
  // that into a higher window; at the medium size the content merely grows within the scrolling
  // body.
  const [isPanelOpen, setPanelOpen] = useState(false);
  const form = FORMS[size];
  const { scale, opacity } = look.appearance;
  // Only the compact desktop card follows its content. The other forms keep the window's height
  // and scroll.
  useAutoFitHeight(content, form.stripHeight, desktop && size === 'compact', scale);

  return (
    <CardSurface look={desktop ? look : undefined}>
      <Box data-desktop-handle sx={[stripSx, { height: form.stripHeight }, form.titleSx]}>
        <WidgetIconByName
          icon={manifest?.icon}
          sx={{ fontSize: form.iconSize, visibility: manifest ? undefined : 'hidden' }}
        />
        <Box sx={{ ...oneLineSx, flex: 1, fontWeight: 700 }}>{title}</Box>
        {desktop ? (
          <DesktopCardControls
            cardKey={cardKey}
            layer={layer}
            look={look}
            iconSize={CONTROL_SIZE}
            onPanelChange={setPanelOpen}
          >
            <SizeButton cardKey={cardKey} size={size} declared={manifest?.sizes} />
          </DesktopCardControls>
        ) : (
          <PlainWindowControls iconSize={CONTROL_SIZE} />
        )}
      </Box>
      <Box sx={[{ flex: 1, minHeight: 0, overflow: 'hidden auto' }, form.bodySx]}>
        <div
          ref={content}
          style={{ padding: form.padding, minHeight: isPanelOpen ? ROOM_FOR_PANEL / scale : 0 }}
        >
          <WidgetFrame
            ref={frame}
            instanceId={instanceId}
            size={size}
            surface={form.surface}
            minHeight={48}
            maxHeight={form.maxHeight}
            translucent={desktop && opacity < 1}
            onEvent={(report) => report.type === 'pointer' && look.setFrameInteractive(report.interactive)}
          />
        </div>
      </Box>
    </CardSurface>
  );
}

function useWindowTitle(instanceId: string) {
  const { found } = useInstanceLookup(instanceId);
  // Empty until the lookup has found the instance. A name with line breaks is brought into one
  // line, as the strip and the window title have room for just one.
  const title = found ? inOneLine(widgetInstanceLabel(found.widget.name, found.instance.name)) : '';
  useEffect(() => {
    // Without this check the window would lose its title while the instance is still being looked
    // up.
    if (title) document.title = title;
  }, [title]);
  return { title, manifest: found?.widget.manifest };
}

interface SizeButtonProps extends Pick<WidgetWindowProps, 'cardKey' | 'size'> {
  /** None until the instance has been read. */
  readonly declared?: readonly WidgetSize[];
}

/**
 * Offers the one size that the card doesn't have now. The click only sends a request with the
 * card's key; what is drawn changes when a new `size` arrives as a prop.
 */
function SizeButton({ cardKey, size, declared }: SizeButtonProps) {
  const isCompact = size === 'compact';
  const other = isCompact ? 'medium' : 'compact';
  // As long as nothing is declared the button is shown. Once there is a list, it must hold the
  // other size: a compact card that declares just `compact` gets no button.
  if (declared && !declared.includes(other)) return null;
  return (
    <CardButton
      title={isCompact ? '展开' : '收成卡片'}
      icon={isCompact ? ExpandIcon : CollapseIcon}
      iconSize={CONTROL_SIZE}
      onClick={() => appBridge.widgets.setDesktopSize(cardKey, other)}
    />
  );
}

/**
 * The uneven inline padding gives the title's icon 12 px on the left and the controls 6 px on the
 * right.
 */
const stripSx = {
  flex: 'none',
  display: 'flex',
  alignItems: 'center',
  gap: '6px',
  paddingInline: '12px 6px',
  WebkitAppRegion: 'drag',
} as const;
