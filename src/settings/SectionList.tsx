/*
 * Draws the groups of settings sections as a vertical list of tabs. The chosen section lives in
 * the main store: a click on an entry writes it there, and each entry reads back whether it is the
 * chosen one. The keys are handled once, on the list, and move only the focus, so going through
 * the entries opens nothing.
 */
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import ListItemButton from '@mui/material/ListItemButton';
import Typography from '@mui/material/Typography';
import { Fragment, type KeyboardEvent } from 'react';
import { useStore } from '../store/useStore';
import { accentTextColor } from '../theme/accentTextColor';
import { thinScrollbarSx } from '../ui/styles/scrollbars';
import { tabPanelId } from './frame/SettingsTabPanel';
import { SECTION_ICONS } from './sectionIcons';
import { SETTINGS_TAB_GROUPS, type SettingsSection } from './sections';

/** Beside the settings: their sections, in groups. */
export function SectionList() {
  // A group without a label gets a divider in place of a caption, and its index as key.
  return (
    <Box
      role="tablist"
      aria-label="设置分类"
      aria-orientation="vertical"
      onKeyDown={moveFocus}
      sx={[thinScrollbarSx, listSx]}
    >
      {SETTINGS_TAB_GROUPS.map(({ label, items }, index) => (
        <Fragment key={label ?? index}>
          {label ? (
            <Typography
              aria-hidden
              color="textSecondary"
              sx={[captionSx, index > 0 && { marginTop: '10px' }]}
            >
              {label}
            </Typography>
          ) : (
            <Divider aria-hidden sx={{ margin: '8px 10px' }} />
          )}
          {items.map((section) => (
            <Entry key={section.id} {...section} />
          ))}
        </Fragment>
      ))}
    </Box>
  );
}

/**
 * Only the selected entry has tabIndex 0. The others can still be focused by code, which
 * `moveFocus` relies on.
 */
function Entry({ id, name, icon }: SettingsSection) {
  const isSelected = useStore((state) => state.settingsTabValue === id);
  const Icon = SECTION_ICONS[icon];
  return (
    <ListItemButton
      role="tab"
      id={`settings-tab-${id}`}
      aria-controls={tabPanelId(id)}
      aria-selected={isSelected}
      selected={isSelected}
      tabIndex={isSelected ? 0 : -1}
      onClick={() => useStore.getState().setSettingsTabValue(id)}
      sx={[entrySx, isSelected && { color: accentTextColor, fontWeight: 600 }]}
    >
      <Icon sx={{ fontSize: '18px', color: isSelected ? 'inherit' : 'text.secondary' }} />
      {name}
    </ListItemButton>
  );
}

/** The list is one stop for the Tab key; the arrows go through it, and Enter opens. */
function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const entries = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="tab"]')];
  const at = entries.findIndex((entry) => entry.matches(':focus'));
  // Of five entries, Down on the last gives (4 + 1) % 5 = 0. Up on the first gives -1, which `at`
  // counts from the end, as it does for End.
  const targets: Record<string, number> = {
    ArrowDown: (at + 1) % entries.length,
    ArrowUp: at - 1,
    Home: 0,
    End: -1,
  };
  const target = targets[event.key];
  // Compared with undefined because 0 is a real target. Other keys, such as Tab and Enter, keep
  // their usual effect.
  if (target === undefined) return;
  // Otherwise these keys would scroll the list as well.
  event.preventDefault();
  entries.at(target)?.focus();
}

const listSx = { boxSizing: 'border-box', height: '100%', padding: '10px', overflowY: 'auto' } as const;
const captionSx = { padding: '4px 10px', fontSize: '12px', fontWeight: 600 } as const;
const entrySx = { gap: '10px', margin: '1px 0', padding: '5px 10px', fontSize: '14px' } as const;
