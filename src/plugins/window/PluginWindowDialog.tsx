import Box from '@mui/material/Box';
import Dialog from '@mui/material/Dialog';
import DialogTitle from '@mui/material/DialogTitle';
import { useId } from 'react';
import { toAppAddress } from '../../../common/addresses';
import { keepDocument } from '../../../common/keepDocument';
import { decodePercent } from '../../../common/markdown/decodePercent';
import { CloseIcon } from '../../icons/controlIcons';
import { followLink } from '../../markdown/links/openLink';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { useEquippedFrame } from './useEquippedFrame';
import { closeWindowOf, noteWritten, type PluginWindow } from './usePluginWindow';

const TITLE_HEIGHT = 64;

/** A page of a plugin, in a frame that shares the main page's origin. */
export function PluginWindowDialog({ shown }: { readonly shown: PluginWindow }) {
  const { pluginId, title, width, height, closable, htmlContent } = shown;
  const close = closable ? () => closeWindowOf(pluginId) : undefined;
  const frame = useEquippedFrame(shown);
  const titleId = useId();
  const onLoad = () => {
    frame.onLoad();
    const page = frame.ref.current?.contentWindow;
    page?.addEventListener('input', ({ target }) => noteWritten(target));
    page?.addEventListener('click', followOutside);
    page?.addEventListener('submit', keepDocument);
    // Keys that are pressed in the frame never reach the dialog.
    page?.addEventListener('keydown', ({ key, isComposing, defaultPrevented }) => {
      if (key === 'Escape' && !isComposing && !defaultPrevented) close?.();
    });
  };
  return (
    <Dialog
      open
      maxWidth={false}
      // A click beside it must not take what is written there along.
      onClose={(_event, reason) => reason !== 'backdropClick' && close?.()}
      aria-labelledby={titleId}
      slotProps={{ paper: { sx: { ...paperSx, width: `${width}px`, height: `${height}px` } } }}
    >
      <Box sx={titleRowSx}>
        <DialogTitle id={titleId} noWrap sx={{ flex: 1, padding: 0 }}>
          {title}
        </DialogTitle>
        {close && (
          <CompactIconButton aria-label="close" onClick={close}>
            <CloseIcon />
          </CompactIconButton>
        )}
      </Box>
      <iframe
        ref={frame.ref}
        onLoad={onLoad}
        title={title}
        srcDoc={htmlContent}
        sandbox="allow-scripts allow-same-origin allow-forms"
        style={{ flex: 1, minHeight: 0, width: '100%', border: 'none' }}
      />
    </Dialog>
  );
}

/** Another page would take the place of all that is written in the window. Elements of a frame are of its own classes. */
function followOutside(event: Event): void {
  const link = (event.target as Element | null)?.closest?.('a[href]');
  const address = link?.getAttribute('href')?.trim() ?? '';
  if (!link || event.defaultPrevented || /^(?:javascript|blob|data):/i.test(address)) return;
  event.preventDefault();
  // To the browser also these lead to another page: addresses of the window begin beside the main one.
  if (/^(?:#|$)/.test(address)) {
    const page = link.ownerDocument;
    const top = /^#(?:top)?$/i.test(address) ? page.documentElement : null;
    (page.getElementById(decodePercent(address.slice(1))) ?? top)?.scrollIntoView();
  } else void followLink(toAppAddress(address) ?? address);
}

const paperSx = { maxWidth: '90vw', maxHeight: '90vh', margin: '16px', overflow: 'hidden' } as const;

const titleRowSx = {
  flex: 'none',
  display: 'flex',
  alignItems: 'center',
  boxSizing: 'border-box',
  height: `${TITLE_HEIGHT}px`,
  padding: '16px',
  borderBottom: '1px solid',
  borderColor: 'divider',
} as const;
