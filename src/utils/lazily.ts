import { type ComponentType, createElement, lazy, useState } from 'react';

export type LateComponent<Props> = ComponentType<Props> & {
  /** Loads it ahead, so that it stands at once where it is drawn. Answers nothing when it has been loaded. */
  readonly load: () => Promise<unknown> | undefined;
};

/** A component whose module is loaded when it is first drawn: `lazily(() => import('./Clock'), 'Clock')`. */
export function lazily<Name extends string, Props extends object>(
  load: () => Promise<{ readonly [Key in Name]: ComponentType<Props> }>,
  name: Name,
): LateComponent<Props> {
  let loaded: ComponentType<Props> | undefined;
  const loadOnce = async () => {
    loaded ??= (await load())[name];
    return { default: loaded };
  };
  const Late = lazy(loadOnce);

  function Piece(props: Props) {
    // `Late` always shows the placeholder around it first, and React keeps that up for a third of a second.
    const [Shown] = useState<ComponentType<Props>>(() => loaded ?? Late);
    return createElement(Shown, props);
  }
  return Object.assign(Piece, { load: () => (loaded ? undefined : loadOnce()) });
}
