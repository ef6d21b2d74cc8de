const SPELLINGS: ReadonlyMap<string, string> = new Map([
  ['control', 'Ctrl'],
  ['ctrl', 'Ctrl'],
  ['command', 'Cmd'],
  ['cmd', 'Cmd'],
  ['cmdorctrl', 'CmdOrCtrl'],
  ['shift', 'Shift'],
  ['alt', 'Alt'],
  ['option', 'Alt'],
  ['meta', 'Meta'],
  ['super', 'Meta'],
  ['win', 'Meta'],
]);

/** Spells one part of a key combination as this program does: "control" as "Ctrl", "f5" as "F5". */
export function spellKeyName(name: string): string {
  return (
    SPELLINGS.get(name.trim().toLowerCase()) ?? name.slice(0, 1).toUpperCase() + name.slice(1).toLowerCase()
  );
}
