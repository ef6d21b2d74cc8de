import { constants, setPriority } from 'node:os';
import Sqlite from 'better-sqlite3';
import { copyDatabase } from './copyDatabase';
import { removeOldCopies } from './oldCopies';

// The program has ended: nobody may have to wait for the rest.
process.once('disconnect', () => process.exit());

setPriority(constants.priority.PRIORITY_BELOW_NORMAL);
const [, , file = '', target = ''] = process.argv;
const db = new Sqlite(file, { readonly: true });
await copyDatabase(db, target);
db.close();
removeOldCopies(target);
process.disconnect();
