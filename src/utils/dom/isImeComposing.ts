interface KeyInput {
  readonly isComposing?: boolean;
  readonly keyCode?: number;
}

/** What browsers report as the key while an input method has the keyboard. */
const INPUT_METHOD_KEY = 229;

/** Whether Enter only confirms a word of the input method, and a form must not be sent. */
export function isImeComposing(event: KeyInput & { readonly nativeEvent?: KeyInput }): boolean {
  return [event, event.nativeEvent].some((key) => key?.isComposing || key?.keyCode === INPUT_METHOD_KEY);
}
