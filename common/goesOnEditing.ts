import { errorMessage } from './errorMessage';

const GOES_ON = '继续编辑';

/** Fails the save of a page whose user wants to go on in a dialog, and not to close the window. */
export const goesOnEditing = () => new Error(GOES_ON);

/** The user knows why the window stays, and needs no notice. */
export const isGoingOnEditing = (error: unknown) => errorMessage(error) === GOES_ON;
