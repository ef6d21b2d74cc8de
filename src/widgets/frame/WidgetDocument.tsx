import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import { useEffect, useImperativeHandle, useRef } from 'react';
import { appearLateSx } from '../../ui/styles/appearLateSx';
import type { Caller } from './answerCall';
import type { FirstLook } from './documentAddress';
import { FrameBanner } from './FrameBanner';
import { FrameErrors } from './FrameErrors';
import { keepFrameHeight } from './frameHeights';
import type { WidgetFrameProps } from './frameTypes';
import { FLOODING, postToFrame, useFrameConnection } from './useFrameConnection';

interface WidgetDocumentProps extends Pick<WidgetFrameProps, 'onFixRequest' | 'showErrors' | 'ref'> {
  readonly address: string;
  /** The one that the address names. The document has it until it is ready. */
  readonly firstTheme: FirstLook['theme'];
  readonly caller: Caller;
  readonly minHeight: number;
  /** Until the document has told its own. */
  readonly firstHeight: number;
  readonly onRestart: () => void;
}

/** One run of a widget. Its address is its key: height, errors and open calls all end with it. */
export function WidgetDocument({
  address,
  firstTheme,
  caller,
  minHeight,
  firstHeight,
  showErrors,
  onFixRequest,
  onRestart,
  ref,
}: WidgetDocumentProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const { isLoading, isFlooding, height, errors } = useFrameConnection(frame, caller);
  const { size, theme, maxHeight, instanceId, surface } = caller.env;
  const isFull = size === 'full';

  useEffect(() => {
    if (height !== undefined && !isFull) keepFrameHeight({ instanceId, surface }, height);
  }, [height, isFull, instanceId, surface]);

  useImperativeHandle(ref, () => ({
    probePointer(clientX, clientY) {
      const box = frame.current?.getBoundingClientRect();
      if (!box || isLoading) return false;
      const [x, y] = [clientX - box.left, clientY - box.top];
      if (x < 0 || y < 0 || x >= box.width || y >= box.height) return false;
      // A card on the desktop is zoomed, and the widget counts in its own pixels.
      const zoom = frame.current?.currentCSSZoom ?? 1;
      postToFrame(frame, { type: 'pointer-probe', x: x / zoom, y: y / zoom });
      return true;
    },
  }));

  if (isFlooding) {
    return (
      <FrameBanner tone="error" text={`「${caller.widget?.name || '组件'}」${FLOODING}`}>
        <Button size="small" color="inherit" onClick={onRestart}>
          重新运行
        </Button>
      </FrameBanner>
    );
  }
  return (
    <>
      <Box sx={isFull ? fillingSx : fittingSx}>
        <iframe
          ref={frame}
          src={address}
          title="Zezar 组件"
          data-passes-keys={!isLoading}
          // Of forms it hears, but its policy lets it send none.
          sandbox="allow-scripts allow-forms"
          // Otherwise a widget can take the keyboard, and read what was meant for the note around it.
          allow="focus-without-user-activation 'none'"
          referrerPolicy="no-referrer"
          style={{
            ...frameStyle,
            // Where it differs from the document's, the browser paints the frame opaque.
            colorScheme: isLoading ? firstTheme : theme,
            height: isFull ? '100%' : Math.min(Math.max(height ?? firstHeight, minHeight), maxHeight),
          }}
        />
        {isLoading && <FrameSpinner />}
      </Box>
      {showErrors && <FrameErrors errors={errors} onFixRequest={onFixRequest} />}
    </>
  );
}

export function FrameSpinner() {
  return (
    <Box
      sx={{
        position: 'absolute',
        inset: 0,
        display: 'grid',
        placeItems: 'center',
        pointerEvents: 'none',
        ...appearLateSx,
      }}
    >
      <CircularProgress size={18} aria-label="加载中" />
    </Box>
  );
}

const fittingSx = { position: 'relative', flex: 'none' } as const;
const fillingSx = { position: 'relative', flex: '1 1 0', minHeight: 0 } as const;
const frameStyle = { display: 'block', width: '100%', border: 0, background: 'transparent' } as const;
