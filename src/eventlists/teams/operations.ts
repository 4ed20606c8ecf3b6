/** Empties the lists of events and the team at once: both take this action. */
export const clearEventState = () => ({type: 'CLEAR_EVENT_STATE'});
