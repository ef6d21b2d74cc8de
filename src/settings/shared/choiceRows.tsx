import type { SegmentOption } from '../../ui/SegmentedControl';
import { OptionSegments } from './OptionSegments';
import { OptionSelect } from './OptionSelect';
import { SettingRow, type SettingRowProps } from './SettingRow';

interface ChoiceRowProps<Key> extends Omit<SettingRowProps, 'primary' | 'action'> {
  readonly primary: string;
  readonly options: readonly SegmentOption<Key>[];
  readonly value: Key;
  readonly onChange: (key: Key) => void;
  /** The control's accessible name, where it isn't the row's. */
  readonly label?: string;
}

/** A row with a few choices, side by side. */
export function SegmentsRow<const Key>(props: ChoiceRowProps<Key>) {
  return <SettingRow {...props} action={<OptionSegments {...toControl(props)} />} />;
}

/** A row with more choices than that. */
export function SelectRow<const Key extends string | number>(props: ChoiceRowProps<Key>) {
  return <SettingRow {...props} action={<OptionSelect {...toControl(props)} />} />;
}

function toControl<Key>({ primary, label = primary, disabled, unsupported, ...choice }: ChoiceRowProps<Key>) {
  const { options, value, onChange } = choice;
  return { label, options, value, onChange, disabled: disabled || unsupported };
}
