/*
 * Draws a settings card around a gauge: a title row on top, the gauge, then the headline figure
 * and whatever optional parts the caller passed. It holds no state of its own. The figures, the
 * loading flag and the error come in through the props, and a wish to refresh only goes back out
 * through onRefresh. The header gets the whole props object and picks out its own part, while the
 * tiles get the segments alone.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { SyncIcon } from '../../icons/cloudIcons';
import { WaveOrb } from '../../ui/WaveOrb';
import { ActionButton } from '../shared/ActionButton';
import { SettingsCard } from '../shared/SettingsCard';
import { Caption, CardTitle } from '../shared/texts';

interface Segment {
  /**
   * Also the React key of its tile, so labels must differ within one card.
   */
  readonly label: string;
  readonly value: string;
}

interface UsageRingCardProps {
  readonly title: string;
  readonly subtitle?: string;
  /** The headline under the gauge. */
  readonly valueLabel: string;
  readonly metaLabel?: string;
  /** From 0 to 100. */
  readonly percent?: number | null;
  readonly percentLabel?: string;
  readonly segments?: readonly Segment[];
  readonly hint?: string;
  readonly loading?: boolean;
  /**
   * Shown along with the figures, not in their place: the gauge and the headline are drawn either
   * way.
   */
  readonly error?: string;
  /**
   * Without it there is no button, and then loading shows nowhere, since the busy state belongs to
   * that button.
   */
  readonly onRefresh?: () => void;
  readonly refreshLabel?: string;
}

/** A gauge with its headline figure, and the figures that make it up. */
export function UsageRingCard(props: UsageRingCardProps) {
  // The empty default lets a missing list and an empty one take the same path: no grid is drawn
  // for either.
  const { valueLabel, metaLabel, percent, percentLabel, segments = [], hint, error } = props;
  return (
    <SettingsCard>
      <Header {...props} />
      <WaveOrb size={220} percent={percent} label={percentLabel} sx={{ margin: '20px auto' }} />
      <Stack spacing="12px" sx={{ maxWidth: '430px', marginInline: 'auto', textAlign: 'center' }}>
        <div>
          <Typography sx={{ fontSize: '28px', fontWeight: 700 }}>{valueLabel}</Typography>
          {metaLabel && (
            <Typography variant="body2" color="textSecondary" sx={{ overflowWrap: 'anywhere' }}>
              {metaLabel}
            </Typography>
          )}
        </div>
        {error && <Alert severity="warning">{error}</Alert>}
        {segments.length > 0 && <Tiles segments={segments} />}
        {hint && <Caption>{hint}</Caption>}
      </Stack>
    </SettingsCard>
  );
}

function Header({ title, subtitle, loading = false, onRefresh, refreshLabel = '刷新' }: UsageRingCardProps) {
  return (
    <Box sx={{ display: 'flex', alignItems: 'flex-start', gap: '16px' }}>
      <Box sx={{ flex: 1 }}>
        <CardTitle component="h3" color="textSecondary" sx={{ letterSpacing: '0.02em' }}>
          {title}
        </CardTitle>
        {subtitle && (
          <Caption component="p" sx={{ marginTop: '2px' }}>
            {subtitle}
          </Caption>
        )}
      </Box>
      {onRefresh && (
        <ActionButton variant="text" busy={loading} startIcon={<SyncIcon />} onClick={onRefresh}>
          {refreshLabel}
        </ActionButton>
      )}
    </Box>
  );
}

/**
 * The column count follows from the width. The stack around the grid is at most 430px wide: two
 * columns need 140 + 8 + 140 = 288px and fit, three would need 436px and do not. So a third
 * segment starts a second row.
 */
function Tiles({ segments }: { readonly segments: readonly Segment[] }) {
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fit, minmax(140px, 1fr))', gap: '8px' }}>
      {segments.map(({ label, value }) => (
        <Box
          key={label}
          sx={{
            padding: '8px 12px',
            border: 1,
            borderColor: 'divider',
            borderRadius: '10px',
            // Plain colour names in sx are looked up in the palette; this one sits under the
            // theme's custom key, so a function has to fetch it.
            backgroundColor: ({ custom }) => custom.surface.inset,
          }}
        >
          <Caption>{label}</Caption>
          <CardTitle>{value}</CardTitle>
        </Box>
      ))}
    </Box>
  );
}
