import Link from '@mui/material/Link';
import type { ReactNode } from 'react';
import { openAddress } from './helpAddresses';

/** Leads to a page in the user's own browser. */
export function HelpLink({ href, children }: { readonly href: string; readonly children: ReactNode }) {
  return (
    <Link
      href={href}
      underline="hover"
      onClick={(event) => {
        event.preventDefault();
        openAddress(href);
      }}
    >
      {children}
    </Link>
  );
}
