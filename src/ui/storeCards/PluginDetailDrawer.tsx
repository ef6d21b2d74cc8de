/*
 * Shows one store entry in a drawer that slides in from the right edge. The outer component
 * decides whether the drawer is open and builds its paper, then hands a plugin that is certain to
 * exist to the body, which stacks header, description, categories, buttons, permissions, commands
 * and the last error. Handlers and pending state travel down as spread props to the parts that use
 * them. No state is kept here: the caller owns both the plugin and the open flag, and closing only
 * calls back.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Divider from '@mui/material/Divider';
import Drawer from '@mui/material/Drawer';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { CloseIcon } from '../../icons/controlIcons';
import { themedGlassSx } from '../../theme/glass';
import { CompactIconButton } from '../CompactIconButton';
import { thinScrollbarSx } from '../styles/scrollbars';
import { Commands, type DrawerHandlers, Permissions, StandardActions } from './drawerParts';
import { EntryAvatar } from './EntryAvatar';
import {
  describeEntry,
  entryVersion,
  pluginCategories,
  pluginDisplayName,
  type StoreEntry,
} from './storeEntries';

interface PluginDetailDrawerProps extends DrawerHandlers {
  /**
   * Null or undefined keeps the drawer shut, even while `open` is true.
   */
  readonly plugin: StoreEntry | null | undefined;
  readonly open: boolean;
  readonly onClose: () => void;
  readonly avatar?: ReactNode;
  /** In place of the usual buttons. */
  readonly actions?: ReactNode;
  /** In place of the version. */
  readonly metaLabel?: string;
  /** They stand below the buttons, and widen the drawer. */
  readonly children?: ReactNode;
}

/** One plugin or widget in detail, at the right edge of the window. */
export function PluginDetailDrawer({ plugin, ...props }: PluginDetailDrawerProps) {
  // Any truthy children widen the paper from 400 to 480 pixels, and the `maxWidth` in `paperSx`
  // still holds it inside a narrow window.
  const paper = {
    'aria-label': plugin ? pluginDisplayName(plugin) : undefined,
    sx: { ...paperSx, width: props.children ? 480 : 400 },
  };
  // The content depends on the plugin alone, not on `open`. A caller that keeps the plugin while
  // setting `open` to false leaves the text in place as the drawer slides out.
  return (
    <Drawer
      anchor="right"
      open={props.open && Boolean(plugin)}
      onClose={props.onClose}
      slotProps={{ paper, backdrop: { sx: themedGlassSx('scrim') } }}
    >
      {plugin && <Details {...props} plugin={plugin} />}
    </Drawer>
  );
}

/**
 * The intersection rules out null, so the parts below can read the plugin without checking it.
 */
type DetailsProps = PluginDetailDrawerProps & { readonly plugin: StoreEntry };

function Details(props: DetailsProps) {
  const { plugin, actions, children } = props;
  // `??` falls back to the usual buttons only for null or undefined, so `false` as `actions`
  // leaves the row without any. Categories serve as React keys and therefore have to differ within
  // one entry.
  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', gap: '14px', padding: '24px' }}>
      <Header {...props} />
      <Typography variant="body2" color="textSecondary">
        {describeEntry(plugin) || '暂无详细描述'}
      </Typography>
      <Box sx={rowSx}>
        {pluginCategories(plugin).map((category) => (
          <Chip key={category} size="small" variant="outlined" label={category} />
        ))}
      </Box>
      <Divider />
      <Box sx={rowSx}>{actions ?? <StandardActions {...props} />}</Box>
      {children}
      <Permissions plugin={plugin} />
      <Commands {...props} />
      {plugin.lastError && <Alert severity="error">{plugin.lastError}</Alert>}
    </Box>
  );
}

function Header({ plugin, avatar, metaLabel, onClose }: DetailsProps) {
  // Only the manifest can name a minimum version, and without one its chip is left out. The first
  // chip shows `metaLabel` if given, otherwise "版本 1.2.0" for version 1.2.0 and "版本 未知" for none.
  const minVersion = plugin.manifest?.minAppVersion;
  return (
    <Box sx={{ display: 'flex', gap: '14px' }}>
      <EntryAvatar entry={plugin} size={56}>
        {avatar}
      </EntryAvatar>
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography component="h2" sx={{ marginBottom: '4px', fontSize: '18px', fontWeight: 700 }}>
          {pluginDisplayName(plugin)}
        </Typography>
        <Box sx={rowSx}>
          <Chip size="small" label={metaLabel ?? `版本 ${entryVersion(plugin) || '未知'}`} />
          {minVersion && <Chip size="small" variant="outlined" label={`最低版本 ${minVersion}`} />}
        </Box>
      </Box>
      <CompactIconButton aria-label="关闭" onClick={onClose}>
        <CloseIcon />
      </CompactIconButton>
    </Box>
  );
}

/**
 * Long unbroken ids or error texts wrap at any character instead of running out of the drawer. In
 * a drag region the window would take the presses itself, and the close button there would not get
 * them.
 */
const paperSx = {
  ...thinScrollbarSx,
  maxWidth: '100vw',
  overflowWrap: 'anywhere',
  // Its top lies over the title bar.
  WebkitAppRegion: 'no-drag',
} as const;

/**
 * An empty row would still count as an item of the surrounding column and add a second 14px gap,
 * so it is hidden altogether.
 */
const rowSx = {
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  gap: '8px',
  '&:empty': { display: 'none' },
} as const;
