/*
 * Draws one line of the synchronisation popover: an icon or spinner, the name with its last
 * result, and a chip with the state. It holds no state of its own and derives everything from the
 * module it is given.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import CircularProgress from '@mui/material/CircularProgress';
import { useI18n } from '../../i18n/translate';
import { ZezarNoteIcon, ZezarSettingsIcon, ZezarTodoIcon } from '../../icons/appIcons';
import { ImagesIcon } from '../../icons/cloudIcons';
import { AttachIcon } from '../../icons/composerIcons';
import { cutLinesSx } from '../../ui/styles/cutLinesSx';
import { moduleState, type SyncModuleStatus } from './modules';

/**
 * The keys are the module names, so a new name in modules.ts needs an icon here.
 */
const ICONS = {
  notes: ZezarNoteIcon,
  images: ImagesIcon,
  attachments: AttachIcon,
  settings: ZezarSettingsIcon,
  todos: ZezarTodoIcon,
} as const;

/**
 * Keyed by the answers of moduleState, which also complete the translation key of the chip's
 * label.
 */
const CHIP_COLORS = { syncing: 'info', error: 'error', ready: 'success' } as const;

export function ModuleRow({ module }: { readonly module: SyncModuleStatus }) {
  const { t, language } = useI18n();
  const { name, provider, syncing, lastSync, error } = module;
  const Icon = ICONS[name];
  // A running pass wins over an old error: the chip then says syncing, while the detail line still
  // shows the error.
  const state = moduleState(module);
  const providers = { nutcloud: t('cloudSync.nutcloud'), 'google-calendar': 'Google', caldav: 'CalDAV' };
  // Gives the time of day without a date, formatted for the chosen language. A null lastSync means
  // that no pass is known yet.
  const time = lastSync
    ? `${t('cloudSync.lastSync')}: ${lastSync.toLocaleTimeString(language)}`
    : t('cloudSync.waitingFirstSync');

  return (
    <Box sx={rowSx}>
      {syncing ? <CircularProgress size={18} /> : <Icon sx={{ fontSize: '18px', color: 'text.secondary' }} />}
      <div>
        <Box sx={{ fontSize: '13px' }}>
          {t(`cloudSync.${name}`)}
          {name === 'todos' && ` (${providers[provider]})`}
        </Box>
        <Box title={error ?? undefined} sx={[detailSx, { color: error ? 'error.main' : 'text.secondary' }]}>
          {error || time}
        </Box>
      </div>
      <Chip
        size="small"
        variant="outlined"
        color={CHIP_COLORS[state]}
        label={t(`cloudSync.${state}`)}
        sx={chipSx}
      />
    </Box>
  );
}

/**
 * The first column is as wide as both icon and spinner, so the text does not shift when a pass
 * starts. The zero minimum lets the middle column shrink, so that long text cannot push the chip
 * out.
 */
const rowSx = {
  display: 'grid',
  gridTemplateColumns: '18px minmax(0, 1fr) auto',
  alignItems: 'center',
  gap: '12px',
  paddingY: '6px',
} as const;

/** A server's explanation can be long, and stands in every row. */
const detailSx = { ...cutLinesSx(2), fontSize: '11.5px' };

const chipSx = { height: '20px', fontSize: '11px' } as const;
