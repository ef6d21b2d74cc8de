import { type ComponentType, createElement, lazy, useState } from 'react';

export type LateComponent<Props> = ComponentType<Props> & {
  /** Gets what it needs ahead, so that it stands whole where it is drawn. Answers nothing when nothing is missing. */
  readonly load: () => Promise<unknown> | undefined;
};

/**
 * A component whose module is loaded when it is first drawn: `lazily(() => import('./Clock'), 'Clock')`. `ask` gets what it
 * shows first, each time before it is drawn; the component must do without, too.
 */
export function lazily<Name extends string, Props extends object>(
  load: () => Promise<{ readonly [Key in Name]: ComponentType<Props> }>,
  name: Name,
  ask?: () => Promise<unknown>,
): LateComponent<Props> {
  let loaded: ComponentType<Props> | undefined;
  const loadAll = async () => {
    // The component asks by itself, too, and then tells of a failure.
    const answers = ask?.().catch(() => undefined);
    loaded ??= (await load())[name];
    await answers;
    return { default: loaded };
  };
  const Late = lazy(loadAll);

  function Piece(props: Props) {
    // `Late` always shows the placeholder around it first, and React keeps that up for a third of a second.
    const [Shown] = useState<ComponentType<Props>>(() => loaded ?? Late);
    return createElement(Shown, props);
  }
  return Object.assign(Piece, { load: () => (loaded && !ask ? undefined : loadAll()) });
}
