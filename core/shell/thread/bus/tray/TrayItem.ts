import { Variant } from '@jellybrick/dbus-next';
import { scalePixels } from '../../../desktop/pictures/scalePixels';
import type { PixelPicture } from '../../protocol';
import { NOTHING, type OwnObject, type Reply } from '../SessionBus';

/** For low and high panels, which scale further. Larger ones keep the thread busy: the library writes byte by byte. */
const LARGEST = 48;
const SIZES = [24, LARGEST];
const DOUBLE_CLICK_TIME = 400;

/** The icon itself, as panels read it. */
export class TrayItem implements OwnObject {
  readonly path = '/StatusNotifierItem';
  readonly interface = 'org.kde.StatusNotifierItem';

  toolTip = '';
  private pixels: readonly unknown[] = [];
  private lastClick = Number.NEGATIVE_INFINITY;

  constructor(
    private readonly menuPath: string,
    private readonly clicked: (isDouble: boolean) => void,
  ) {}

  setIcon(icon: PixelPicture): void {
    const length = Math.max(icon.width, icon.height);
    const sizes = length > LARGEST ? SIZES : [length];
    this.pixels = sizes.map((size) => toPixmap(icon, size / length));
  }

  getProperties(): Readonly<Record<string, Variant>> {
    const text = (value: string) => new Variant('s', value);
    return {
      Category: text('ApplicationStatus'),
      Id: text('zezar'),
      Title: text('Zezar'),
      Status: text('Active'),
      IconName: text(''),
      IconPixmap: new Variant('a(iiay)', this.pixels),
      ToolTip: new Variant('(sa(iiay)ss)', ['', [], this.toolTip, '']),
      ItemIsMenu: new Variant('b', false),
      Menu: new Variant('o', this.menuPath),
    };
  }

  answer(method: string): Reply | undefined {
    switch (method) {
      case 'Activate':
        this.click();
        return NOTHING;
      // Panels also report the middle button, the wheel and a wish for a menu, which they draw themselves.
      case 'SecondaryActivate':
      case 'ContextMenu':
      case 'Scroll':
        return NOTHING;
      default:
        return undefined;
    }
  }

  /** Panels know no double click: it arrives as two clicks in quick succession. */
  private click(): void {
    const now = performance.now();
    const isDouble = now - this.lastClick < DOUBLE_CLICK_TIME;
    this.lastClick = isDouble ? Number.NEGATIVE_INFINITY : now; // a third one begins anew
    this.clicked(isDouble);
  }
}

/** Panels want alpha, red, green, blue. */
function toPixmap(icon: PixelPicture, factor: number): readonly unknown[] {
  const width = Math.round(icon.width * factor);
  const height = Math.round(icon.height * factor);
  const colours = Buffer.from(scalePixels(icon, { width, height }).pixels);
  for (let place = 0; place < colours.length; place += 4) {
    const colour = colours.readUInt32BE(place);
    colours.writeUInt32BE(((colour << 24) | (colour >>> 8)) >>> 0, place);
  }
  return [width, height, colours];
}
