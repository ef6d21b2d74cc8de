/*
 * Draws one widget instance as a card on the home page. The outcome of the lookup steers it: a
 * found instance is framed in its compact size, a missing one has its card taken out of the home
 * store, and anything else draws nothing.
 */
import { useEffect } from 'react';
import { resolveWidgetIcon } from '../../icons/widgetIconNames';
import { useHomeStore, widgetCardId } from '../../store/home';
import { widgetInstanceLabel } from '../../store/widgets/widgetLinks';
import { openWidgetInstance } from '../../store/widgets/widgetViews';
import { WidgetFrame } from '../../widgets/frame/WidgetFrame';
import { HomeCard } from '../card/HomeCard';
import { useInstanceLookup } from '../data/useInstanceLookup';

/** An instance on the home page. The card goes by itself once the instance is gone for good. */
export function HomeWidgetCard({ instanceId }: { readonly instanceId: string }) {
  const { found, outcome } = useInstanceLookup(instanceId);
  useEffect(() => {
    // Done in an effect, as a store must not be changed while React renders. Only 'missing'
    // removes the card: with any other outcome it stays in the store and can be drawn later.
    if (outcome === 'missing') useHomeStore.getState().removeCard(widgetCardId(instanceId));
  }, [outcome, instanceId]);

  if (!found || outcome !== 'found') return null;
  const { widget, instance } = found;
  return (
    <HomeCard
      icon={resolveWidgetIcon(widget.manifest.icon)}
      title={widgetInstanceLabel(widget.name, instance.name)}
      onHeaderClick={() => openWidgetInstance(instanceId)}
    >
      <WidgetFrame
        instanceId={instanceId}
        size="compact"
        surface="dashboard"
        minHeight={48}
        maxHeight={320}
      />
    </HomeCard>
  );
}
