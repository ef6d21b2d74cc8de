import * as React from 'react';
import * as dom from 'react-dom';
import { createRoot, hydrateRoot } from 'react-dom/client';

export { React };

/** The renderer under one name, with the roots that the library keeps in a module apart. */
export const ReactDOM = { ...dom, createRoot, hydrateRoot };
