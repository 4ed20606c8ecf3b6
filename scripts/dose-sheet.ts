/**
 * Prints the sheet of pediatric doses. After a wanted change of a dose, keep the new one:
 * npm run --silent dose-sheet > src/protocols/data/dose-sheet.md
 */
import table from '../src/protocols/data/dose-table.json';
import {doseSheet} from '../src/protocols/doseSheet';

process.stdout.write(doseSheet(table));
