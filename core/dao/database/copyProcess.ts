import Sqlite from 'better-sqlite3';
import { copyDatabase } from './copyDatabase';

// The program has ended: nobody may have to wait for the rest.
process.once('disconnect', () => process.exit());

const [, , file = '', target = ''] = process.argv;
const db = new Sqlite(file, { readonly: true });
await copyDatabase(db, target);
db.close();
process.disconnect();
