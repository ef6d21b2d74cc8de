import type * as Koffi from 'koffi';

type AnyFunction = (...args: never[]) => unknown;

/**
 * Declares a function the way the system's documentation writes it: `user32<IsWindow>('int IsWindow(uintptr)')`. Its
 * member `async` calls it on another thread, for what may have to wait.
 */
type Declare = <Called extends (...args: never[]) => unknown>(declaration: string) => Koffi.KoffiFunc<Called>;

/** The libraries of Windows. */
export interface SystemLibraries {
  readonly koffi: typeof Koffi;
  readonly user32: Declare;
  readonly shell32: Declare;
}

/** Fails where they, or the package that reaches them, cannot be loaded. A declaration fails for a missing function. */
export async function loadSystemLibraries(): Promise<SystemLibraries> {
  // Only here: no other system has any use for it.
  const koffi = await import('koffi');
  const open = (name: string): Declare => {
    const library = koffi.load(name);
    return <Called extends AnyFunction>(declaration: string) =>
      library.func(declaration.replace(' ', ' __stdcall ')) as Koffi.KoffiFunc<Called>;
  };
  return { koffi, user32: open('user32.dll'), shell32: open('shell32.dll') };
}
