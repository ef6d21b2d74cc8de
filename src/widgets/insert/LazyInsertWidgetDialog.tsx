import { lazy, Suspense, useState } from 'react';
import type { InsertWidgetDialogProps } from './InsertWidgetDialog';

const InsertWidgetDialog = lazy(async () => ({
  default: (await import('./InsertWidgetDialog')).InsertWidgetDialog,
}));

/** Loads the dialog when it is first opened. */
export function LazyInsertWidgetDialog(props: InsertWidgetDialogProps) {
  const [wasOpen, setWasOpen] = useState(props.open);
  if (props.open && !wasOpen) setWasOpen(true);
  return <Suspense>{wasOpen && <InsertWidgetDialog {...props} />}</Suspense>;
}
