/*
 * Leaves the dialog out until `open` is first true. wasOpen never turns false again, so a closed
 * dialog stays mounted and can fade out.
 */
import { Suspense, useState } from 'react';
import { lazily } from '../../utils/lazily';
import type { InsertWidgetDialogProps } from './InsertWidgetDialog';

const InsertWidgetDialog = lazily(() => import('./InsertWidgetDialog'), 'InsertWidgetDialog');

/** Loads the dialog when it is first opened. */
export function LazyInsertWidgetDialog(props: InsertWidgetDialogProps) {
  const [wasOpen, setWasOpen] = useState(props.open);
  if (props.open && !wasOpen) setWasOpen(true);
  return <Suspense>{wasOpen && <InsertWidgetDialog {...props} />}</Suspense>;
}
