/**
 * Prints the sheet of pediatric doses. After an intended change of a dose, store the new sheet:
 * npm run --silent dose-sheet > src/protocols/data/dose-sheet.md
 */
import table from '../src/protocols/data/dose-table.json';
import {doseSheet} from '../src/protocols/doseSheet';

process.stdout.write(doseSheet(table));
