import { useEffect, useState } from 'react';

interface FiltersVisibility {
  readonly filtersVisible: boolean;
  readonly toggleFiltersVisibility: () => void;
  readonly setFiltersVisible: (isVisible: boolean) => void;
}

/** Filters start hidden. What older versions stored under the key goes. */
export function useFiltersVisibility(formerKey = 'filters_visible'): FiltersVisibility {
  const [filtersVisible, setFiltersVisible] = useState(false);
  useEffect(() => {
    try {
      localStorage.removeItem(formerKey);
    } catch {
      // Without storage there is nothing to remove.
    }
  }, [formerKey]);
  return {
    filtersVisible,
    toggleFiltersVisibility: () => setFiltersVisible((isVisible) => !isVisible),
    setFiltersVisible,
  };
}
