/**
 * Stands in for a service. What the test doesn't define answers with its own name and arguments, so that a table can
 * tell what a channel reaches.
 */
export function createStandIn<Service extends object>(behaviour: Partial<Service> = {}): Service {
  return new Proxy<Service>(Object.create(null), {
    get: (_target, name) => Reflect.get(behaviour, name) ?? ((...args: unknown[]) => [name, ...args]),
  });
}
