/*
 * Brings together the lists, the actions on them and the parts of the screen. The actions get
 * `reload`, so a successful change loads the lists anew, and the cards and the drawer take their
 * handlers from the same actions, so both show the same pending state. Tab, categories and
 * selected id travel through the shared store instead of props.
 */
import Alert from '@mui/material/Alert';
import IconButton from '@mui/material/IconButton';
import LinearProgress from '@mui/material/LinearProgress';
import Tooltip from '@mui/material/Tooltip';
import { useEffect, useState } from 'react';
import { RegenerateIcon } from '../../icons/assistantIcons';
import { useStore } from '../../store/useStore';
import type { ToastActions } from '../../ui/notify/useSnackbar';
import { PluginDetailDrawer } from '../../ui/storeCards/PluginDetailDrawer';
import { pluginCategories } from '../../ui/storeCards/storeEntries';
import { appearLateSx } from '../../ui/styles/appearLateSx';
import { LocalGuide } from './LocalGuide';
import { PluginCards } from './PluginCards';
import { findSelectedEntry, type PluginLists } from './pluginLists';
import { StoreLayout } from './StoreLayout';
import { type PluginActions, usePluginActions } from './usePluginActions';
import { usePluginLists } from './usePluginLists';

/** The store while it shows plugins. */
export function PluginsScreen({ toast }: { readonly toast: ToastActions }) {
  const isLocal = useStore((state) => state.pluginStoreFilters.tab === 'local');
  const { lists, isLoading, isScanning, error, reload } = usePluginLists(isLocal);
  // A plugin that the market lists can be installed again, so its removal needs no question; for
  // others the user is asked first.
  const actions = usePluginActions(toast, reload, (id) => lists.market.some((entry) => entry.id === id));

  // Plugin events also make a new market array, so this runs after them too. The set keeps a
  // category once when several plugins share it.
  useEffect(() => {
    useStore.getState().setPluginStoreCategories([...new Set(lists.market.flatMap(pluginCategories))]);
  }, [lists.market]);

  const refresh = () => {
    // Not awaited: the toast comes at once, while progress and a failed load show in the status.
    // `reload` handles its own failures, so no rejection is lost here.
    void reload();
    toast.showInfo('插件列表已刷新');
  };
  return (
    <StoreLayout
      searchLabel="搜索插件"
      buttons={<RefreshButton disabled={isLoading} onClick={refresh} />}
      status={
        <>
          {(isLoading || isScanning) && <LinearProgress sx={progressSx} />}
          {error && (
            <Alert severity="error" sx={{ marginBottom: '16px' }}>
              {error}
            </Alert>
          )}
        </>
      }
    >
      {isLocal && <LocalGuide onRefresh={refresh} onOpenDirectory={actions.openDirectory} />}
      <PluginCards
        lists={lists}
        isWaiting={isLocal ? isScanning : isLoading}
        handlersOf={actions.handlersOf}
      />
      <Details lists={lists} actions={actions} />
    </StoreLayout>
  );
}

function RefreshButton(props: { readonly disabled: boolean; readonly onClick: () => void }) {
  // The span's explicit `aria-label` takes the place of the one that the tooltip would give its
  // child.
  return (
    <Tooltip title="刷新插件列表">
      {/* A disabled button tells nobody that the pointer is there. The name stays with the button. */}
      <span aria-label={undefined}>
        <IconButton {...props} aria-label="刷新插件列表">
          <RegenerateIcon fontSize="small" />
        </IconButton>
      </span>
    </Tooltip>
  );
}

function Details({ lists, actions }: { readonly lists: PluginLists; readonly actions: PluginActions }) {
  const selectedId = useStore((state) => state.pluginStoreSelectedPluginId);
  const select = useStore((state) => state.setPluginStoreSelectedPluginId);
  // The entry stays while the drawer slides away.
  const [shownId, setShownId] = useState(selectedId);
  // Setting state while drawing makes React start over at once with the new id, and the comparison
  // ends that after one round. When the drawer closes, `selectedId` is null, so `shownId` keeps
  // the last plugin.
  if (selectedId !== null && selectedId !== shownId) setShownId(selectedId);
  return (
    <PluginDetailDrawer
      {...actions.handlersOf(shownId ?? '')}
      {...actions.drawerHandlers}
      plugin={findSelectedEntry(lists, shownId)}
      open={selectedId !== null}
      onClose={() => select(null)}
    />
  );
}

// It lies in the gap below the bar, so that the cards don't jump.
const progressSx = { flex: 'none', height: '2px', margin: '-9px 0 7px', ...appearLateSx } as const;
