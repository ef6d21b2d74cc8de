/*
 * Lets the user pick one of a widget's instances or name a new one, and passes the pick to
 * `choosing`. What is selected is worked out on each render from the loaded instances and the id
 * last clicked, so it follows the list when that changes. The button and the Enter key both go
 * through `submit`, while a double click on a row hands that row over directly.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import DialogContent from '@mui/material/DialogContent';
import TextField from '@mui/material/TextField';
import { type KeyboardEvent, useState } from 'react';
import type { InstanceSummary, ListedWidget } from '../../../common/types/widgets/widgetSummary';
import { PlusIcon } from '../../icons/controlIcons';
import { DialogButtons } from '../../ui/DialogButtons';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { useInstances } from '../instanceHooks';
import { ChoiceList, ChoiceRow } from './ChoiceRow';
import type { Choosing } from './useChoosing';

interface InstanceStepProps {
  readonly widget: ListedWidget;
  readonly confirmText: string;
  readonly choosing: Choosing;
  readonly onClose: () => void;
}

export function InstanceStep({ widget, confirmText, choosing, onClose }: InstanceStepProps) {
  const { isBusy, error, choose, chooseNew } = choosing;
  // Undefined while loading, which shows the spinner and disables the button. An empty list is an
  // answer and leads straight to the name field.
  const instances = useInstances(widget.id);
  /** Null stands for a new one. */
  const [wantedId, setWantedId] = useState<string | null>();
  const [name, setName] = useState('');
  // Before any click wantedId is undefined, not null, so a widget with instances starts with its
  // first one selected. Without instances there is nothing to select, and a new one is the only
  // choice.
  const isCreating = wantedId === null || instances?.length === 0;
  // An id that has left the list falls back to the first instance. With instances a and b, a click
  // on b selects b; if b then disappears, a is selected.
  const selected = isCreating ? undefined : (instances?.find(({ id }) => id === wantedId) ?? instances?.[0]);

  // No selection means a new instance. That is also the case while the list is loading, when the
  // disabled button keeps this from being called.
  const submit = () => (selected ? choose(widget, selected) : chooseNew(widget, name));
  const submitOnEnter = (event: KeyboardEvent) => {
    // Enter also confirms a word in an input method, as when typing Chinese. That press must not
    // submit a half-typed name.
    if (event.key !== 'Enter' || isImeComposing(event)) return;
    event.preventDefault();
    void submit();
  };

  return (
    <>
      <DialogContent sx={{ paddingBottom: 2 }}>
        {error && <Alert severity="error">{error}</Alert>}
        {!instances && (
          <Box sx={{ display: 'grid', placeItems: 'center', height: '110px' }}>
            <CircularProgress size={24} />
          </Box>
        )}
        <ChoiceList>
          {instances?.map((instance) => (
            <ChoiceRow
              key={instance.id}
              name={instance.name}
              details={describeUse(instance)}
              selected={instance === selected}
              disabled={isBusy}
              onClick={() => setWantedId(instance.id)}
              onDoubleClick={() => choose(widget, instance)}
            />
          ))}
        </ChoiceList>
        {instances && !isCreating && (
          <ChoiceRow
            icon={<PlusIcon />}
            name="新建实例"
            disabled={isBusy}
            onClick={() => setWantedId(null)}
          />
        )}
        {isCreating && (
          <TextField
            autoFocus
            fullWidth
            size="small"
            label="新实例名称"
            placeholder={`比如：${widget.name} 2`}
            value={name}
            onChange={({ target }) => setName(target.value)}
            onKeyDown={submitOnEnter}
            sx={{ marginTop: 1 }}
          />
        )}
      </DialogContent>
      <DialogButtons
        onCancel={onClose}
        isBusy={isBusy}
        disabled={!instances}
        startIcon={isBusy && <CircularProgress size={14} color="inherit" />}
        onClick={submit}
      >
        {isCreating ? `新建并${confirmText}` : confirmText}
      </DialogButtons>
    </>
  );
}

/**
 * 12 records and 2 notes give "12 条数据 · 2 篇笔记引用". With no notes the second part is left out, while
 * zero records are still told.
 */
function describeUse({ recordCount, notes }: InstanceSummary): string {
  return `${recordCount} 条数据${notes.length > 0 ? ` · ${notes.length} 篇笔记引用` : ''}`;
}
