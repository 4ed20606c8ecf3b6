/** On phones the system presses whatever has the focus. */
export const spaceBar = {};
