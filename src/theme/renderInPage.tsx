import { type RenderResult, render } from '@testing-library/react';
import type { ReactElement, ReactNode } from 'react';
import { PageTheme } from './PageTheme';

/** For tests of components, which rely on the program's own colours. */
export function renderInPage(element: ReactElement): RenderResult {
  return render(element, { wrapper: Page });
}

function Page({ children }: { readonly children: ReactNode }) {
  return <PageTheme mode="light">{children}</PageTheme>;
}
