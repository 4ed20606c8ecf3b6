/** A page has no files of its own. */
export {storeGet as readFile, storeRemove as removeFile, storeSet as writeFile} from './storage';
