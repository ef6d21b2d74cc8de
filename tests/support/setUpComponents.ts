import { configure } from '@testing-library/react';

// On a busy computer the first search of a file takes longer than the second that it is given otherwise.
configure({ asyncUtilTimeout: 20_000 });
