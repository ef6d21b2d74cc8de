import { alpha, useTheme } from '@mui/material/styles';
import { type RefObject, useEffect, useState } from 'react';
import { useStore } from '../../store/useStore';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';
import { tabPanelId } from '../frame/SettingsTabPanel';
import { findSettingRow } from './findSettingRow';
import type { SearchEntry } from './searchSettings';

/** How long after a tab is drawn its rows may still come, with the answer of the core. */
const PATIENCE_MS = 1000;
const FLASH_MS = 1600;

/** Answers how to go to a result of the search: to its tab, and there to its row as soon as that is drawn. */
export function useSearchTarget(scrollArea: RefObject<HTMLElement | null>): (entry: SearchEntry) => void {
  const [target, setTarget] = useState<SearchEntry>();
  const selected = useStore((state) => state.settingsTabValue);
  const color = useTheme().palette.primary.main;

  useEffect(() => {
    if (!target) return;
    if (target.tab !== selected) return setTarget(undefined); // The user has gone elsewhere.
    scrollArea.current?.scrollTo({ top: 0 }); // Where an entry without a row leads.
    let drawnAt: number | undefined;
    const look = (now: number) => {
      const column = document.getElementById(tabPanelId(target.tab))?.firstElementChild;
      if (column?.firstElementChild) drawnAt ??= now;
      const row = column && findSettingRow(column, target.namesOnPage);
      if (row) showRow(row, color);
      if (row || now - (drawnAt ?? now) > PATIENCE_MS) setTarget(undefined);
      else frame = requestAnimationFrame(look);
    };
    let frame = requestAnimationFrame(look);
    return () => cancelAnimationFrame(frame);
  }, [target, selected, color, scrollArea]);

  return (entry) => {
    useStore.getState().setSettingsTabValue(entry.tab);
    setTarget(entry);
  };
}

function showRow(row: Element, color: string): void {
  row.scrollIntoView({ block: 'center', behavior: 'instant' });
  if (prefersReducedMotion()) return;
  row.animate({ backgroundColor: [alpha(color, 0.16), 'transparent'] }, FLASH_MS);
}
