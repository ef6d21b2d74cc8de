/*
 * Binds a settings row to one preference by its name. The row reads its value from the preferences
 * store and hands a change to the page's `savePref`; it keeps no copy, so it shows what the store
 * holds.
 */
import { type Prefs, usePrefsStore } from '../../store/usePrefsStore';
import type { SegmentOption } from '../../ui/SegmentedControl';
import { SegmentsRow } from './choiceRows';
import { SwitchRow } from './SwitchRow';
import { useSettingsPage } from './useSettingsPage';

interface PrefRowProps<Name> {
  readonly name: Name;
  readonly primary: string;
  readonly secondary: string;
}

/**
 * Maps a boolean preference to its own name and the others to `never`; the index at the end then
 * leaves a union of the boolean names. A switch for any other preference fails to compile.
 */
type FlagName = { [Name in keyof Prefs]: Prefs[Name] extends boolean ? Name : never }[keyof Prefs];

/** A preference of this computer that is on or off. */
export function PrefSwitchRow({ name, ...texts }: PrefRowProps<FlagName>) {
  const { savePref } = useSettingsPage();
  const checked = usePrefsStore((prefs) => Boolean(prefs[name]));
  return <SwitchRow {...texts} checked={checked} onChange={(isOn) => savePref(name, isOn)} />;
}

/** A preference of this computer with a few choices. */
export function PrefChoiceRow<Name extends keyof Prefs>({
  name,
  options,
  ...texts
}: PrefRowProps<Name> & { readonly options: readonly SegmentOption<Prefs[Name]>[] }) {
  const { savePref } = useSettingsPage();
  const value = usePrefsStore((prefs: Prefs) => prefs[name]);
  return (
    <SegmentsRow {...texts} options={options} value={value} onChange={(chosen) => savePref(name, chosen)} />
  );
}
