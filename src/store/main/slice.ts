/** Part of a store: its own fields and actions, and the parts of the state that it needs besides. */
export type Slice<Own, Others = unknown> = (set: SetState<Own & Others>, get: () => Own & Others) => Own;

type SetState<State> = (change: Partial<State> | ((state: State) => Partial<State>)) => void;

/** `setTheme` for a field `theme`, and so on. */
export type Setters<Fields> = {
  readonly [Name in keyof Fields & string as `set${Capitalize<Name>}`]: (value: Fields[Name]) => void;
};
