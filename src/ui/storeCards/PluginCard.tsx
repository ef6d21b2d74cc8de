/*
 * Draws one store entry as a card: a header, a description, a row of chips and a footer with
 * controls. PluginCard settles that there is an entry and passes its props on to Header and Chips,
 * which pick what they need. A click nearly anywhere selects the entry, because it bubbles up to
 * the card's one handler. The controls in the footer are the exception and keep their clicks to
 * themselves.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import ButtonBase from '@mui/material/ButtonBase';
import Chip from '@mui/material/Chip';
import LinearProgress from '@mui/material/LinearProgress';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { inOneLine } from '../../../common/cutText';
import { pluginCardSx } from '../styles/cards';
import { cutLinesSx } from '../styles/cutLinesSx';
import { CardControls, type CardControlsProps } from './CardControls';
import { EntryAvatar } from './EntryAvatar';
import {
  describeEntry,
  entryVersion,
  isBuiltinPlugin,
  pluginCategories,
  pluginDisplayName,
  type StoreEntry,
} from './storeEntries';

/** Where a part may be null, that leaves it out. */
interface PluginCardProps extends Omit<CardControlsProps, 'plugin'> {
  readonly plugin: StoreEntry | null | undefined;
  readonly hasUpdate?: boolean;
  readonly onSelect: (id: string) => void;
  readonly avatar?: ReactNode;
  /**
   * Undefined leaves the choice to the card, which marks built-in plugins; null shows no chip at
   * all.
   */
  readonly statusChip?: ReactNode;
  /** In place of the usual controls. */
  readonly actions?: ReactNode;
  /**
   * Left out, it gives the usual text, while null or an empty text removes the button. The button
   * has no handler of its own and relies on the card's.
   */
  readonly detailLabel?: string | null;
  /** In place of the version. */
  readonly metaLabel?: string | null;
  readonly hideCategories?: boolean;
}

const MAX_CATEGORIES = 2;

/** One plugin or widget in the store's grid. */
export function PluginCard({ plugin, ...props }: PluginCardProps) {
  // Comes before anything that reads the entry, so the parts below can count on having one.
  if (!plugin) return null;
  const { detailLabel = '查看详情', actions, pendingAction } = props;
  const select = () => props.onSelect(plugin.id);
  return (
    <Box
      component="article"
      aria-label={pluginDisplayName(plugin)}
      onClick={select}
      sx={[pluginCardSx(), cardSx]}
    >
      <Box sx={bodySx}>
        <Header {...props} plugin={plugin} />
        <Typography variant="body2" color="textSecondary" sx={descriptionSx}>
          {describeEntry(plugin) || '暂未提供描述'}
        </Typography>
        <Chips {...props} plugin={plugin} />
      </Box>
      <Box sx={footerSx}>
        {detailLabel && <Button size="small">{detailLabel}</Button>}
        <Box onClick={(event) => event.stopPropagation()} sx={controlsSx}>
          {actions ?? <CardControls {...props} plugin={plugin} />}
        </Box>
      </Box>
      {pendingAction && <LinearProgress sx={{ position: 'absolute', inset: 'auto 0 0' }} />}
    </Box>
  );
}

/**
 * Narrows the entry to one that exists, which spares the parts a null check of their own.
 */
type PartProps = PluginCardProps & { readonly plugin: StoreEntry };

function Header({
  plugin,
  avatar,
  metaLabel = `v${entryVersion(plugin) || '0.0.0'}`,
  statusChip,
}: PartProps) {
  const name = pluginDisplayName(plugin);
  // Missing pieces drop out together with their separator: version 1.2.0 without an author gives
  // "v1.2.0", and a null metaLabel leaves the author alone.
  const meta = inOneLine([metaLabel, plugin.author?.name].filter(Boolean).join(' · '));
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px' }}>
      <EntryAvatar entry={plugin} size={48}>
        {avatar}
      </EntryAvatar>
      <Box sx={{ minWidth: 0 }}>
        {/* For the keyboard: its click is the card's. */}
        <ButtonBase disableRipple sx={{ display: 'flex', maxWidth: '100%', borderRadius: '4px' }}>
          <Typography component="span" noWrap title={name} sx={{ fontSize: '15px', fontWeight: 650 }}>
            {name}
          </Typography>
        </ButtonBase>
        <Box sx={{ display: 'flex', alignItems: 'center', gap: '6px' }}>
          <Typography variant="caption" color="textSecondary" noWrap>
            {meta}
          </Typography>
          {statusChip === undefined
            ? isBuiltinPlugin(plugin) && <Chip size="small" label="内置" />
            : statusChip}
        </Box>
      </Box>
    </Box>
  );
}

function Chips({ plugin, hideCategories, hasUpdate }: PartProps) {
  const categories = hideCategories ? [] : pluginCategories(plugin);
  // Five categories show two chips and "+3". With one or none this is negative, and no such chip
  // appears.
  const rest = categories.length - MAX_CATEGORIES;
  return (
    <Box
      sx={{
        display: 'flex',
        flexWrap: 'wrap',
        gap: '6px',
        marginTop: 'auto',
        '&:empty': { display: 'none' },
      }}
    >
      {plugin.sourceType === 'development' ? (
        <Chip size="small" color="secondary" label={plugin.sourceLabel === 'examples' ? '示例' : '本地'} />
      ) : (
        plugin.sourceType && <Chip size="small" label="云端" />
      )}
      {categories.slice(0, MAX_CATEGORIES).map((category) => (
        <Chip key={category} size="small" variant="outlined" label={inOneLine(category)} />
      ))}
      {rest > 0 && <Chip size="small" variant="outlined" label={`+${rest}`} />}
      {hasUpdate && <Chip size="small" color="warning" label="🔄 可更新" />}
    </Box>
  );
}

/**
 * The position holds the progress bar at the card's lower edge, and the full height makes cards in
 * one grid row equally tall.
 */
const cardSx = {
  position: 'relative',
  display: 'flex',
  flexDirection: 'column',
  boxSizing: 'border-box',
  height: '100%',
  cursor: 'pointer',
} as const;

/**
 * Takes the height that is left over, which keeps the footer at the bottom of a stretched card.
 */
const bodySx = {
  flex: 1,
  display: 'flex',
  flexDirection: 'column',
  gap: '12px',
  padding: '16px 16px 12px',
} as const;

/**
 * The fixed height reserves three lines even for a short description, so what follows starts at
 * the same height from card to card.
 */
const descriptionSx = { ...cutLinesSx(3), height: '3lh' };

const footerSx = {
  display: 'flex',
  alignItems: 'center',
  minHeight: '50px',
  paddingInline: '12px',
  borderTop: '1px solid',
  borderColor: 'divider',
} as const;

/**
 * The automatic margin keeps the controls on the right even where there is no detail button. The
 * default cursor shows that this area doesn't select the card.
 */
const controlsSx = {
  display: 'flex',
  alignItems: 'center',
  gap: '6px',
  marginLeft: 'auto',
  cursor: 'default',
} as const;
