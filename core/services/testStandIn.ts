/** What a test defines of a service: some members, whose answers may leave out fields and come at once or later. */
export type Behaviour<Service> = { readonly [Name in keyof Service]?: Member<Service[Name]> };

type Member<Real> = Real extends (...args: infer Args) => infer Answer
  ? (...args: Required<Args>) => Given<Awaited<Answer>> | Promise<Given<Awaited<Answer>>>
  : Real;

type Given<Answer> = Answer | Partial<Answer>;

/**
 * Stands in for a service. What the test doesn't define answers with its own name and arguments, so that a table can
 * tell what a channel reaches.
 */
export function createStandIn<Service extends object>(behaviour: NoInfer<Behaviour<Service>> = {}): Service {
  return new Proxy<Service>(Object.create(null), {
    get: (_target, name) =>
      name in behaviour ? Reflect.get(behaviour, name) : (...args: unknown[]) => [name, ...args],
  });
}
