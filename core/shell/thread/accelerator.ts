/** A key combination in the numbers of the X server. Other systems translate them. */
export interface Combination {
  readonly modifiers: number;
  /** The character or key, whatever place on the keyboard it has. */
  readonly symbol: number;
}

export const SHIFT = 1;
export const CONTROL = 4;
export const ALT = 8;
export const SUPER = 64;
export const ALT_GR = 128;

const MODIFIERS: Readonly<Record<string, number>> = {
  shift: SHIFT,
  control: CONTROL,
  ctrl: CONTROL,
  cmdorctrl: CONTROL,
  commandorcontrol: CONTROL,
  alt: ALT,
  option: ALT,
  super: SUPER,
  meta: SUPER,
  command: SUPER,
  cmd: SUPER,
  altgr: ALT_GR,
};

const NAMED_KEYS: Readonly<Record<string, number>> = {
  space: 0x20,
  plus: 0x2b,
  backspace: 0xff08,
  tab: 0xff09,
  enter: 0xff0d,
  return: 0xff0d,
  pause: 0xff13,
  esc: 0xff1b,
  escape: 0xff1b,
  home: 0xff50,
  left: 0xff51,
  up: 0xff52,
  right: 0xff53,
  down: 0xff54,
  pageup: 0xff55,
  pagedown: 0xff56,
  end: 0xff57,
  printscreen: 0xff61,
  insert: 0xff63,
  delete: 0xffff,
};

const F1 = 0xffbe;

/** Reads "CmdOrCtrl+Shift+N" or "Alt+Space". Nothing when a part is unknown. */
export function parseAccelerator(accelerator: string): Combination | undefined {
  // The last key may be the plus itself.
  const parts = accelerator.toLowerCase().split(/\+(?!$)/);
  const symbol = findSymbol(parts.pop() ?? '');
  if (symbol === undefined) return undefined;

  let modifiers = 0;
  for (const part of parts) {
    const modifier = MODIFIERS[part];
    if (modifier === undefined) return undefined;
    modifiers |= modifier;
  }
  return { modifiers, symbol };
}

function findSymbol(key: string): number | undefined {
  // Visible ASCII characters are their own symbols.
  if (/^[!-~]$/.test(key)) return key.charCodeAt(0);
  const functionKey = Number(/^f(\d\d?)$/.exec(key)?.[1]);
  if (functionKey >= 1 && functionKey <= 24) return F1 + functionKey - 1;
  return NAMED_KEYS[key];
}
