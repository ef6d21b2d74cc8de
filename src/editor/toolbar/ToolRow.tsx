/*
 * Lays out the toolbar as one row and puts what has no room into a menu at its end. Entries beyond
 * the limit stay rendered in the row, only hidden, and are drawn a second time inside the menu.
 * The row remembers which tool last had the focus and makes it the single stop for the Tab key.
 */
import Box from '@mui/material/Box';
import { useState } from 'react';
import { MoreTools } from './MoreTools';
import { Tool, type ToolActions } from './Tool';
import { SEPARATOR } from './toolbarOrder';
import { hiddenSx, separatorSx, slotSx } from './toolbarStyles';

interface ToolRowProps {
  readonly entries: readonly string[];
  /** How many of them have room. The others are in a menu. */
  readonly fitting: number;
  readonly disabled: boolean;
  readonly actions: ToolActions;
  readonly activeIds: readonly string[];
}

/**
 * Stands among the ids of the tools as the stop for the menu button, so no command may have this
 * id.
 */
const MORE = 'more';

export function ToolRow({ entries, fitting, ...tool }: ToolRowProps) {
  const [lastFocused, setLastFocused] = useState<string>();
  // Cut first and filtered afterwards, because the limit counts separators too: of bold,
  // separator, italic with a limit of 2, bold is shown and italic goes to the menu.
  const shown = entries.slice(0, fitting).filter(isNoSeparator);
  const others = entries.slice(fitting).filter(isNoSeparator);
  // The Tab key stops at one tool only. From there the arrow keys go on.
  const stops = others.length > 0 ? [...shown, MORE] : shown;
  // A tool that had the focus may have moved into the menu since. The first stop then takes over,
  // so the row stays reachable by Tab.
  const tabStop = stops.find((id) => id === lastFocused) ?? stops[0];
  const tabIndexOf = (id: string) => (id === tabStop ? 0 : -1);

  return (
    <>
      {entries.map((id, index) => {
        const isHidden = index >= fitting;
        if (id === SEPARATOR) {
          // Separators all have the same id, so the key comes from the entry that follows.
          const key = `before ${entries[index + 1]}`;
          return <Box key={key} aria-hidden sx={[separatorSx, isHidden && hiddenSx]} />;
        }
        return (
          <Box
            key={id}
            aria-hidden={isHidden}
            onFocus={() => setLastFocused(id)}
            sx={[slotSx, isHidden && hiddenSx]}
          >
            <Tool {...tool} id={id} tabIndex={tabIndexOf(id)} />
          </Box>
        );
      })}
      {others.length > 0 && (
        <Box onFocus={() => setLastFocused(MORE)} sx={{ flex: 'none' }}>
          <MoreTools tabIndex={tabIndexOf(MORE)}>
            {others.map((id) => (
              <Tool key={id} {...tool} id={id} tabIndex={0} />
            ))}
          </MoreTools>
        </Box>
      )}
    </>
  );
}

function isNoSeparator(id: string): boolean {
  return id !== SEPARATOR;
}
