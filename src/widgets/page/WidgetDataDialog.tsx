/*
 * Shows the stored records of one instance in a dialog, with a tab for each collection and a table
 * for the chosen one. The overview is read through `useWidgetAnswer` in `Collections`, which picks
 * a collection and hands its records to `RecordTable`. The columns are worked out from the
 * records, because those of one collection need not have the same fields.
 */
import Box from '@mui/material/Box';
import type { CSSObject, Theme } from '@mui/material/styles';
import Tab from '@mui/material/Tab';
import Tabs from '@mui/material/Tabs';
import { useState } from 'react';
import type { WidgetInstance, WidgetRecord } from '../../../common/types/widgets/widget';
import type { CollectionOverview } from '../../../common/types/widgets/widgetSummary';
import { useWidgetAnswer, type WidgetQuestion } from '../useWidgetAnswer';
import { cellText, formatTime, listFields } from './cellTexts';
import { type Closable, ViewerDialog } from './ViewerDialog';

/**
 * Defined at module level, so the hook is given the same function at each render.
 */
const readOverview: WidgetQuestion<readonly CollectionOverview[]> = (widgets, id) => widgets.dataOverview(id);

/** What an instance has stored, as tables. */
export function WidgetDataDialog({ instance, ...dialog }: Closable & { readonly instance: WidgetInstance }) {
  return (
    <ViewerDialog {...dialog} title={`「${instance.name}」的数据`} maxWidth="md">
      <Collections instanceId={instance.id} />
    </ViewerDialog>
  );
}

/**
 * The data is read here and not in `WidgetDataDialog`, because the content of a closed dialog is
 * not mounted. Nothing is asked until it opens, and the chosen tab is forgotten when it closes.
 */
function Collections({ instanceId }: { readonly instanceId: string }) {
  const collections = useWidgetAnswer(readOverview, instanceId);
  const [chosen, setChosen] = useState<string>();
  // The choice is kept by name, so it holds when the order changes. Before the first click, or
  // when the chosen collection is gone, the first one is shown: with `days` and `tags` in the list
  // and `old` chosen, `find` gives undefined and `days` appears.
  const shown = collections?.find(({ collection }) => collection === chosen) ?? collections?.[0];
  // While the answer is undefined the box stays blank, so the text for no data does not flash up
  // during loading. An empty list does show it.
  if (!collections || !shown) return <Box sx={emptySx}>{collections !== undefined && '还没有数据'}</Box>;
  // The table is keyed by its collection, so a change of tab builds a new one and the scroll
  // position does not carry over.
  return (
    <>
      <Tabs
        variant="scrollable"
        value={shown.collection}
        onChange={(_event, name: string) => setChosen(name)}
      >
        {collections.map(({ collection, count }) => (
          <Tab
            key={collection}
            value={collection}
            label={`${collection}（${count}）`}
            sx={{ textTransform: 'none' }}
          />
        ))}
      </Tabs>
      <RecordTable key={shown.collection} records={shown.records} />
    </>
  );
}

/** Plain elements under one style: there may be thousands of cells. */
function RecordTable({ records }: { readonly records: readonly WidgetRecord[] }) {
  // Records with `name, done` and `name, days` give the columns `name`, `done`, `days`, and a
  // record without a field gets an empty cell there. Names that begin with an underscore are left
  // out, which is why the update time has a column of its own.
  const fields = listFields(records);
  return (
    <Box sx={tableSx}>
      <table>
        <thead>
          <tr>
            {fields.map((field) => (
              <th key={field}>{field}</th>
            ))}
            <th>更新时间</th>
          </tr>
        </thead>
        <tbody>
          {records.map((record) => (
            <tr key={record._id}>
              {fields.map((field) => (
                <td key={field}>{cellText(record, field)}</td>
              ))}
              <td>{formatTime(record._updatedAt)}</td>
            </tr>
          ))}
        </tbody>
      </table>
    </Box>
  );
}

const emptySx = { display: 'grid', placeItems: 'center', height: '120px', color: 'text.secondary' } as const;

/**
 * A function, because the borders need colours from the theme. The box scrolls and the header
 * cells stick to its top; they need a solid background, or the rows would show through them.
 */
function tableSx({ palette }: Theme): CSSObject {
  return {
    maxHeight: '460px',
    marginTop: '12px',
    overflow: 'auto',
    border: `1px solid ${palette.divider}`,
    borderRadius: '10px',
    userSelect: 'text',
    '& table': { width: '100%', borderSpacing: 0, fontSize: '13px', color: palette.text.primary },
    '& th, & td': {
      maxWidth: '280px',
      padding: '7px 12px',
      overflow: 'hidden',
      textAlign: 'left',
      textOverflow: 'ellipsis',
      whiteSpace: 'nowrap',
      borderBottom: `1px solid ${palette.divider}`,
    },
    '& th': { position: 'sticky', top: 0, fontWeight: 600, backgroundColor: palette.background.paper },
    '& tr:last-of-type td': { borderBottom: 'none' },
  };
}
