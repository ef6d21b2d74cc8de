import type { ReactNode } from 'react';
import { Caption } from './texts';

interface SettingsSectionLabelProps {
  /** The first section of its tab. */
  readonly first?: boolean;
  readonly children: ReactNode;
}

/** The small caption that opens a section of rows. */
export function SettingsSectionLabel({ first = false, children }: SettingsSectionLabelProps) {
  return (
    <Caption
      component="h3"
      sx={{ display: 'block', marginTop: first ? '4px' : '32px', fontWeight: 600, letterSpacing: '0.02em' }}
    >
      {children}
    </Caption>
  );
}
