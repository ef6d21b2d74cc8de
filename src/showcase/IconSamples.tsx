/*
 * Draws the icons of three modules, each with its export name, to compare them at several sizes. A
 * new export appears here by itself.
 */
import Box from '@mui/material/Box';
import * as appIcons from '../icons/appIcons';
import * as controlIcons from '../icons/controlIcons';
import type { AppIcon } from '../icons/createAppIcon';
import * as widgetIcons from '../icons/widgetIcons';
import { Section } from './Section';

export function IconSamples() {
  return (
    <>
      <IconSet title="Icons" icons={appIcons} />
      <IconSet title="Widget icons" icons={widgetIcons} />
      <IconSet title="Icons of controls" icons={controlIcons} />
    </>
  );
}

interface IconSetProps {
  readonly title: string;
  /**
   * Whole module namespaces are passed in, so an export that is not an icon component would not
   * fit this type.
   */
  readonly icons: Readonly<Record<string, AppIcon>>;
}

function IconSet({ title, icons }: IconSetProps) {
  // The export name serves as key and caption. The 40, 22 and 13 pixel versions stand side by
  // side, since fine strokes suffer first when small.
  return (
    <Section title={title}>
      {Object.entries(icons).map(([name, Icon]) => (
        <Box key={name} sx={{ width: '128px', textAlign: 'center', fontSize: '11px' }}>
          <Icon sx={{ fontSize: 40 }} /> <Icon sx={{ fontSize: 22 }} /> <Icon sx={{ fontSize: 13 }} />
          <Box sx={{ color: 'text.secondary' }}>{name}</Box>
        </Box>
      ))}
    </Section>
  );
}
