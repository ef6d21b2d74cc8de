import { SegmentedControl, type SegmentOption } from '../../ui/SegmentedControl';

interface Choice<Key> {
  readonly value: Key;
  readonly onChange: (key: Key) => void;
  /** The accessible name of the group. */
  readonly label: string;
  readonly disabled?: boolean;
}

/** Options of another shape than the usual one come with the way to read them. */
interface ReadOptions<Key, Option> {
  readonly options: readonly Option[];
  readonly getKey: (option: Option) => Key;
  readonly getLabel: (option: Option) => string;
  readonly getIcon?: (option: Option) => SegmentOption<Key>['icon'];
}

type OptionSegmentsProps<Key, Option> = Choice<Key> &
  (ReadOptions<Key, Option> | { readonly options: readonly SegmentOption<Key>[] });

/** The control of every setting with a few choices. */
export function OptionSegments<const Key, Option>(props: OptionSegmentsProps<Key, Option>) {
  const { value, onChange, label, disabled } = props;
  const options = 'getKey' in props ? readOptions(props) : props.options;
  return (
    <SegmentedControl
      size="small"
      ariaLabel={label}
      options={disabled ? options.map((option) => ({ ...option, disabled })) : options}
      value={value}
      onChange={onChange}
    />
  );
}

function readOptions<Key, Option>({ options, getKey, getLabel, getIcon }: ReadOptions<Key, Option>) {
  return options.map((option) => ({
    value: getKey(option),
    label: getLabel(option),
    icon: getIcon?.(option),
  }));
}
