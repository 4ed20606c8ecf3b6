/** In a flex column a browser measures every row anew when one is added; in a block only that one. */
export const stacked = {display: 'block'} as object;
