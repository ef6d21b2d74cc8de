import { constants, setPriority } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { copyDatabase } from './copyDatabase';
import { removeNeedlessCopies, removeOldCopies } from './oldCopies';

// The program has ended: nobody may have to wait for the rest.
process.once('disconnect', () => process.exit());

setPriority(constants.priority.PRIORITY_BELOW_NORMAL);
const [, , file = '', target = ''] = process.argv;
removeNeedlessCopies(path.dirname(target)); // first, as they can fill the disk
const db = new Sqlite(file, { readonly: true });
await copyDatabase(db, target);
db.close();
removeOldCopies(target);
process.disconnect();
