const MODIFIER = /^(Ctrl|Control|Alt|Shift|Meta|Cmd|Command|CmdOrCtrl)$/;
const MAIN_KEY =
  /^([A-Za-z0-9]|F[1-9]|F1[0-2]|Space|Tab|Backspace|Delete|Enter|Return|Esc|Escape|Up|Down|Left|Right|Home|End|PageUp|PageDown|Insert)$/;

/** Whether the desktop can take the combination as a system-wide key. Letter case counts. */
export function isAccelerator(text: string): boolean {
  const modifiers = text.split('+');
  const key = modifiers.pop() ?? '';
  return MAIN_KEY.test(key) && modifiers.every((modifier) => MODIFIER.test(modifier));
}

/** Pages record the arrow keys under their own names: "ArrowUp" is "Up" to the desktop. */
export function toAccelerator(keyText: string): string {
  return keyText.replace(/(?<=^|\+)Arrow(Up|Down|Left|Right)$/, '$1');
}
