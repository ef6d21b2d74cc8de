import { type CardTarget, homeCardTarget } from '../../common/types/widgets/desktopCard';
import { OpenTargetContext } from './card/cardContexts';
import type { HomeCardData } from './data/useHomeCardData';
import { renderHomeCard } from './renderHomeCard';

export interface BuiltInCardProps {
  readonly id: string;
  readonly data: HomeCardData;
  /** For a click on the card, and on anything in it that leads somewhere. */
  readonly onOpenTarget: (target: CardTarget) => void;
}

export function BuiltInCard({ id, data, onOpenTarget }: BuiltInCardProps) {
  const target = homeCardTarget(id);
  const open = target ? () => onOpenTarget(target) : undefined;
  return <OpenTargetContext value={onOpenTarget}>{renderHomeCard(id, data, open)}</OpenTargetContext>;
}
