import { StoredItem } from '../StoredItem';

/** What the widget store keeps. An earlier one also kept the widgets of the home page there. */
export const widgetsItem = new StoredItem({ name: 'Zezar-widgets' });
