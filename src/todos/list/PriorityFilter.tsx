import type { SxProps, Theme } from '@mui/material/styles';
import type { TodoPriorityStats } from '../../../common/types/todos/todo';
import { invokeChannel } from '../../api/bridge';
import { OptionFilterSection } from '../../ui/filters/OptionFilterSection';
import { useAnswer } from '../../utils/hooks/useAnswer';
import { getAllPriorities } from '../shared/priorities';

export interface PriorityFilterProps {
  readonly selectedPriorities?: readonly string[];
  readonly onPrioritiesChange: (keys: readonly string[]) => void;
  readonly sx?: SxProps<Theme>;
}

/** The four priorities, each with the number of its open todos. */
export function PriorityFilter({ selectedPriorities, onPrioritiesChange, sx }: PriorityFilterProps) {
  const counts = useAnswer<Partial<TodoPriorityStats>>(() => invokeChannel('todo:getPriorityStats'), {
    failure: '获取优先级统计失败',
    fallback: {},
  });
  // Without counts there are no options. An empty object, as in the fallback, is truthy: the
  // priorities are then listed with 0 each.
  const options = counts
    ? getAllPriorities().map(({ key, label, color }) => ({ key, label, color, count: counts[key] ?? 0 }))
    : [];
  return (
    <OptionFilterSection
      title="优先级"
      sx={sx}
      options={options}
      selectedKeys={selectedPriorities}
      onChange={onPrioritiesChange}
    />
  );
}
