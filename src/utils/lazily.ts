import { type ComponentType, createElement, lazy, useState } from 'react';

export type LateComponent<Props> = ComponentType<Props> & {
  /** Gets what it needs ahead, so that it stands whole where it is drawn. Answers nothing when nothing is missing. */
  readonly load: () => Promise<unknown> | undefined;
};

/** Makes each of those that could not be loaded ask again where it is drawn next. */
const renewals = new Set<() => void>();

/** For after their failure has been told of: React would otherwise keep it for ever, and before that ask again and again. */
export function forgetFailures(): void {
  for (const renew of renewals) renew();
  renewals.clear();
}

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
    try {
      loaded ??= (await load())[name];
    } catch (error) {
      renewals.add(renew);
      throw error;
    }
    await answers;
    return { default: loaded };
  };
  let Late = lazy(loadAll);
  const renew = () => {
    Late = lazy(loadAll);
  };

  function Piece(props: Props) {
    // `Late` always shows the placeholder around it first, and React keeps that up for a third of a second.
    const [Shown] = useState<ComponentType<Props>>(() => loaded ?? Late);
    return createElement(Shown, props);
  }
  return Object.assign(Piece, { load: () => (loaded && !ask ? undefined : loadAll()) });
}
