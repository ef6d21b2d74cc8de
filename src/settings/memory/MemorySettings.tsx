/*
 * Joins the engine's status, the stored memories, the search and the actions into one tab. The
 * status decides what is read and drawn, and the chosen layer narrows both the list and the
 * search. The actions are given the two loaders, so that they can refresh what is on screen once a
 * request is done. Outcomes of the engine and of the browser meet in a single notice at the top,
 * where the newest replaces the one before.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import type { CSSObject } from '@mui/material/styles';
import { useState } from 'react';
import { SwitchRow } from '../shared/SwitchRow';
import { useNoticeRoom } from '../shared/useNoticeRoom';
import { MemoryBrowser } from './browser/MemoryBrowser';
import { useMemorySearch } from './browser/useMemorySearch';
import { EmbeddingModels } from './EmbeddingModels';
import { EngineCard } from './EngineCard';
import type { LayerChoice } from './layers';
import type { MemoryNotice } from './notice';
import { useEngineActions } from './useEngineActions';
import { useEngineStatus } from './useEngineStatus';
import { useMemoryData } from './useMemoryData';

/** The tab of the assistant's long-term memory: its engine, its models, and what it remembers. */
export function MemorySettings() {
  const [notice, setNotice] = useState<MemoryNotice | null>(null);
  const [filter, setFilter] = useState<LayerChoice>('all');
  const { status, loadMemoryStatus } = useEngineStatus();
  const data = useMemoryData(status, filter);
  const actions = useEngineActions({ setNotice, loadMemoryStatus, loadMemoryData: data.loadMemoryData });
  const search = useMemorySearch(filter);
  // `shown` can outlast `notice`. The box is then laid out but hidden, so its place stays taken
  // and the rows below don't jump.
  const [shown, leaveRoom] = useNoticeRoom(notice ?? undefined, actions.isDownloading);
  const closeNotice = () => {
    leaveRoom();
    setNotice(null);
  };
  // Results found for the former layer would otherwise cover the new list, since the browser
  // prefers results to memories. The query stays in the field.
  const chooseLayer = (choice: LayerChoice) => {
    setFilter(choice);
    search.clearResults();
  };

  // The browser is mounted only while the engine is ready, but the filter, query and results are
  // held here and outlive it. Before a status is known `models` is empty, so the switch is shown
  // disabled.
  return (
    <div>
      {shown && (
        <Box sx={[noticeSx, !notice && { visibility: 'hidden' }]}>
          <Alert severity={shown.kind} closeText="关闭" onClose={closeNotice}>
            {shown.text}
          </Alert>
        </Box>
      )}
      <EngineCard
        status={status}
        stats={data.stats}
        actions={actions}
        filter={filter}
        onFilter={chooseLayer}
      />
      {status.state !== 'restart' && (
        <>
          <SwitchRow
            primary="对话后自动记忆"
            secondary="低频筛选长期偏好和身份，至少间隔 5 分钟；临时任务不保存，更新可撤销"
            disabled={status.models.length === 0}
            checked={status.autoMemory}
            onChange={actions.setAutoMemory}
          />
          <EmbeddingModels status={status} actions={actions} />
        </>
      )}
      {status.state === 'ready' && (
        <MemoryBrowser {...data} filter={filter} search={search} setNotice={setNotice} />
      )}
    </div>
  );
}

/** It stays in sight: what it tells of may have happened far down the list. */
const noticeSx: CSSObject = {
  position: 'sticky',
  // Over the padding of the page, where the rows below would show.
  top: '-4px',
  zIndex: 1,
  marginBottom: '12px',
  borderRadius: '12px',
  overflowWrap: 'anywhere',
  backgroundColor: 'background.paper',
};
