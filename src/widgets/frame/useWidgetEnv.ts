/*
 * Puts together what a widget learns of its place, theme and language, and keeps the look it began
 * with. The connection posts env to the frame whenever it is a new object, while firstLook goes
 * into the document's address.
 */
import { useTheme } from '@mui/material/styles';
import { useMemo, useState } from 'react';
import { isDraftId } from '../../../common/widgetDraftId';
import type { WidgetEnv } from '../../../common/widgetFrame/messages';
import { useI18n } from '../../i18n/translate';
import { useStore } from '../../store/useStore';
import { DEFAULT_PRIMARY_COLOR } from '../../theme/createAppTheme';
import { widgetThemeVars } from '../../theme/widgetThemes';
import type { FirstLook } from './documentAddress';

type Placement = Pick<WidgetEnv, 'instanceId' | 'instanceName' | 'size' | 'surface' | 'maxHeight'>;

/** What a widget is told of its surroundings. It stays the same object while nothing in it changes. */
export function useWidgetEnv(placement: Placement, translucent: boolean) {
  const { instanceId, instanceName, size, surface, maxHeight } = placement;
  const theme = useTheme();
  const primary = useStore((state) => state.primaryColor) || DEFAULT_PRIMARY_COLOR;
  const locale = useI18n().language;
  // State keeps its first value: after a change from light to dark this still says light, and
  // env.theme says dark.
  const [firstLook] = useState<FirstLook>({ theme: theme.palette.mode, primary });
  // A value used here but missing from the list below would reach the widget late or never.
  const env = useMemo(
    (): WidgetEnv => ({
      instanceId,
      instanceName,
      size,
      surface,
      theme: theme.palette.mode,
      locale,
      draft: isDraftId(instanceId),
      maxHeight,
      vars: widgetThemeVars(theme, primary, translucent),
    }),
    [instanceId, instanceName, size, surface, theme, locale, maxHeight, primary, translucent],
  );
  return { env, firstLook };
}
