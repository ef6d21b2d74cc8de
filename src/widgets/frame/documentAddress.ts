import { toPageAddress } from '../../../common/addresses';
import type { WidgetSummary } from '../../../common/types/widgets/widgetSummary';
import type { WidgetEnv } from '../../../common/widgetFrame/messages';

/** The colours that a document starts with. Later ones are told to it, because a new address would restart it. */
export interface FirstLook {
  readonly theme: WidgetEnv['theme'];
  readonly primary: string;
}

/** Whatever changes in it makes a fresh document. */
export function documentAddress(
  { instanceId, size, surface, locale, draft }: WidgetEnv,
  { theme, primary }: FirstLook,
  widget: WidgetSummary | undefined,
  reloadKey: number,
): string {
  const network = widget?.network.pending.length ? ':net-pending' : '';
  const query = new URLSearchParams({
    instance: instanceId,
    size,
    surface,
    theme,
    primary,
    locale,
    draft: draft ? '1' : '0',
    v: `${widget?.updatedAt ?? ''}${network}-${reloadKey}`,
  });
  return toPageAddress(`app://widget/${encodeURIComponent(instanceId)}/index.html?${query}`);
}
