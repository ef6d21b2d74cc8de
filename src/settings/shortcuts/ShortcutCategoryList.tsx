/*
 * Lays out the shortcut table as cards, one for each category with at least one entry. The table
 * is grouped first, then walked in the order of `SHORTCUT_CATEGORIES`, and each entry becomes a
 * row with a recorder. Nothing is kept here: a new combination goes up through `onChange` with the
 * entry's id, and the keys on show are those in `shortcuts`.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ShortcutEntry, ShortcutTable } from '../../../common/types/system/shortcut';
import { settingRowSx } from '../../ui/styles/settings';
import { getShortcutsByCategory, SHORTCUT_CATEGORIES } from '../../utils/shortcuts/shortcutCategories';
import { SettingsCard } from '../shared/SettingsCard';
import { ShortcutRecorder } from './ShortcutRecorder';
import type { ShortcutWarnings } from './useShortcuts';

interface ShortcutCategoryListProps {
  readonly shortcuts: ShortcutTable;
  /**
   * Looked up by the entry's id; an entry without one gets no line under its name.
   */
  readonly warnings: ShortcutWarnings;
  readonly onChange: (id: string, combination: string) => void;
}

/** A card for each category that has keys. */
export function ShortcutCategoryList({ shortcuts, warnings, onChange }: ShortcutCategoryListProps) {
  const grouped = new Map(Object.entries(getShortcutsByCategory(shortcuts)));
  // A group whose category is not a key of `SHORTCUT_CATEGORIES` is not drawn, whatever it holds.
  return Object.entries(SHORTCUT_CATEGORIES).map(([category, { name }]) => {
    const entries = grouped.get(category) ?? [];
    // Without this an empty category would still show its heading, with a 0 beside it.
    if (entries.length === 0) return null;
    return (
      <SettingsCard key={category} sx={{ padding: '12px 16px 4px' }}>
        <Box
          sx={{
            display: 'flex',
            justifyContent: 'space-between',
            paddingBottom: '4px',
            color: 'text.secondary',
          }}
        >
          <Typography component="h3" variant="caption" sx={{ fontWeight: 600 }}>
            {name}
          </Typography>
          <Typography variant="caption">{entries.length}</Typography>
        </Box>
        {entries.map((entry) => (
          <ShortcutRow
            key={entry.id}
            entry={entry}
            warning={warnings[entry.id]}
            onChange={(key) => onChange(entry.id, key)}
          />
        ))}
      </SettingsCard>
    );
  });
}

interface ShortcutRowProps {
  readonly entry: ShortcutEntry;
  readonly warning?: string;
  /**
   * The row passes no id, as the list adds it. An empty string means that the key was cleared.
   */
  readonly onChange: (combination: string) => void;
}

/**
 * A read-only entry still shows its keys, but its recorder is disabled and so has no buttons to
 * clear or restore. The warning given here is separate from the error that the recorder shows for
 * an invalid value.
 */
function ShortcutRow({
  entry: { name, readOnly, currentKey, defaultKey },
  warning,
  onChange,
}: ShortcutRowProps) {
  return (
    <Box data-setting-label={name} sx={[settingRowSx, { paddingBlock: '6px', gap: '8px' }]}>
      <Box sx={{ minWidth: 0 }}>
        <Typography sx={{ fontSize: '14px' }}>
          {name}
          {readOnly && (
            <Typography variant="caption" color="textSecondary" sx={{ marginLeft: '8px' }}>
              内置
            </Typography>
          )}
        </Typography>
        {warning && (
          <Typography component="div" variant="caption" color="warning">
            {warning}
          </Typography>
        )}
      </Box>
      <ShortcutRecorder
        value={currentKey}
        defaultValue={defaultKey}
        disabled={readOnly}
        label={name}
        onChange={onChange}
      />
    </Box>
  );
}
