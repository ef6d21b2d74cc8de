import { useEffect, useState } from 'react';

export const ACTIVE_TOOL_HOLD_MS = 1500;

/** The tool that is at work. One that is done in a moment stays long enough to be recognised. */
export function useHeldActiveTool(activeTool: string | null): string | null {
  const [held, setHeld] = useState<{ readonly name: string; readonly since: number } | null>(null);
  useEffect(() => {
    if (activeTool) setHeld({ name: activeTool, since: Date.now() });
  }, [activeTool]);
  useEffect(() => {
    if (activeTool || !held) return;
    const timer = setTimeout(() => setHeld(null), held.since + ACTIVE_TOOL_HOLD_MS - Date.now());
    return () => clearTimeout(timer);
  }, [activeTool, held]);
  return activeTool ?? held?.name ?? null;
}
