import { errorMessage } from '../../../../common/errorMessage';
import type { PlainWindowSystem } from '../plain/PlainWindowSystem';
import { loadSystemLibraries } from './libraries';
import { Win32Windows } from './windows/Win32Windows';
import { bindWindowCalls } from './windows/windowCalls';

/** Nothing where the libraries of Windows cannot be called: then the browser alone manages its windows. */
export async function connectWin32(plain: PlainWindowSystem): Promise<Win32Windows | undefined> {
  try {
    return new Win32Windows(bindWindowCalls(await loadSystemLibraries()), plain);
  } catch (error) {
    console.warn(`[Windows] The system's windows are out of reach: ${errorMessage(error)}`);
    return undefined;
  }
}
