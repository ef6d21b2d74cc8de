import type { AtomName } from '../atoms';
import type { Connection } from '../Connection';
import type { Property } from '../properties';

/** Properties of a window that stay as they are written here, although the browser has a mind of its own about them. */
export class KeptProperties {
  private readonly properties = new Map<AtomName, Property>();
  private readonly stop: () => void;

  constructor(
    private readonly connection: Connection,
    private readonly window: number,
  ) {
    this.stop = connection.listen(window, (event) => {
      if (event.name !== 'PropertyNotify') return;
      for (const property of this.properties.values()) {
        if (connection.toAtom(property.name) === event.atom) void this.restore(property);
      }
    });
  }

  set(property: Property): void {
    this.properties.set(property.name, property);
    this.connection.write(this.window, property);
  }

  /** Tells the window manager once more what it may have passed over. */
  repeat(name: AtomName): void {
    const property = this.properties.get(name);
    if (property) this.connection.write(this.window, property);
  }

  forget(): void {
    this.stop();
  }

  private async restore({ name }: Property): Promise<void> {
    const data = await this.connection.read(this.window, name).catch(() => undefined);
    const kept = this.properties.get(name);
    if (data && kept && !data.equals(kept.data)) this.connection.write(this.window, kept);
  }
}
