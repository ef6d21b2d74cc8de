import type { Connection } from '../Connection';

type Numbers = ReadonlyMap<string, number>;

const NUMBER = 0;
const TEXT = 1;
const COLOUR_SIZE = 8;
const NUMBER_SIZE = 4;

/** What the desktop's settings daemon tells every program, where one runs. */
export async function readDesktopSettings(connection: Connection): Promise<Numbers> {
  const { X } = connection;
  try {
    const daemon = await connection.ask<number>((reply) =>
      X.GetSelectionOwner(connection.toAtom('_XSETTINGS_S0'), reply),
    );
    return daemon === 0 ? new Map() : findNumbers(await connection.read(daemon, '_XSETTINGS_SETTINGS'));
  } catch {
    return new Map(); // it has just gone, or has nothing to say
  }
}

/** The numbers among the settings, by name. The daemon writes them in the byte order of its own computer. */
export function findNumbers(settings: Buffer): Numbers {
  const bytes = new DataView(settings.buffer, settings.byteOffset, settings.length);
  const isLittleEndian = bytes.getUint8(0) === 0;
  const count = bytes.getUint32(8, isLittleEndian);
  const numbers = new Map<string, number>();
  let start = 12;
  for (let index = 0; index < count; index++) {
    const type = bytes.getUint8(start);
    const nameLength = bytes.getUint16(start + 2, isLittleEndian);
    const name = settings.toString('latin1', start + 4, start + 4 + nameLength);
    const value = start + 4 + padded(nameLength) + 4; // in between stands when it was changed
    if (type === NUMBER) numbers.set(name, bytes.getInt32(value, isLittleEndian));
    if (type === TEXT) start = value + 4 + padded(bytes.getUint32(value, isLittleEndian));
    else start = value + (type === NUMBER ? NUMBER_SIZE : COLOUR_SIZE);
  }
  return numbers;
}

function padded(length: number): number {
  return Math.ceil(length / 4) * 4;
}
