/** Changes of the first entry that fits. Without one, the list stays as it is. */
export const replaceFirst = <T>(list: readonly T[], fits: (entry: T) => boolean, entry: T): T[] => {
  const place = list.findIndex(fits);
  return list.map((other, at) => (at === place ? entry : other));
};

export const removeFirst = <T>(list: readonly T[], fits: (entry: T) => boolean): T[] => {
  const place = list.findIndex(fits);
  return list.filter((_, at) => at !== place);
};
