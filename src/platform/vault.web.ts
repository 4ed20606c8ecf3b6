/** A browser has no place where a key would be safe from whoever can read the storage itself. */
export const SEALS = false;
export const isSealed = (_stored: string): boolean => true;
export const seal = async (text: string): Promise<string> => text;
export const unseal = async (stored: string): Promise<string | null> => stored;
