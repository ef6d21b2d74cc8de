import { LatePanel } from '../../ui/latePanel/LatePanel';
import { lazily } from '../../utils/lazily';
import type { AiCommandCenterProps } from './AiCommandCenter';

const AiCommandCenter = lazily(() => import('./AiCommandCenter'), 'AiCommandCenter');

/** Loads the panel late. From then on it stays, with its place and what was typed. */
export function LazyAiCommandCenter(props: AiCommandCenterProps) {
  return (
    <LatePanel isOpen={props.open} onClose={props.onClose}>
      <AiCommandCenter {...props} />
    </LatePanel>
  );
}
