import Box from '@mui/material/Box';
import type { ReactNode } from 'react';

interface SettingsTabPanelProps {
  readonly index: number;
  /** The tab that is selected. */
  readonly value: number;
  readonly children: ReactNode;
}

export function tabPanelId(tab: number): string {
  return `settings-tabpanel-${tab}`;
}

/** The column in which a tab stands. Only the selected tab is drawn. */
export function SettingsTabPanel({ index, value, children }: SettingsTabPanelProps) {
  return (
    <div
      role="tabpanel"
      id={tabPanelId(index)}
      aria-labelledby={`settings-tab-${index}`}
      hidden={value !== index}
    >
      {value === index && (
        <Box sx={{ maxWidth: '980px', marginX: 'auto', paddingBottom: '64px' }}>{children}</Box>
      )}
    </div>
  );
}
