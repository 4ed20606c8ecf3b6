const listeners: (() => boolean)[] = [];
let isWatched = false;

/**
 * A browser has Escape, and a back button of its own, which would leave the app and whatever runs in it. The newest
 * listener is asked first; true means that it has dealt with the press.
 */
export function onBackButton(listener: () => boolean): () => void {
  if (!isWatched) watch();
  listeners.unshift(listener);
  return () => void listeners.splice(listeners.indexOf(listener), 1);
}

const press = () => void listeners.some((listener) => listener());

function watch(): void {
  isWatched = true;
  const onKey = ({key, isComposing}: KeyboardEvent) => {
    if (key === 'Escape' && !isComposing) press();
  };
  document.addEventListener('keydown', onKey, {capture: true}); // fields keep their keys to themselves
  // the way back leads to the entry before, which is this page as well
  const stay = () => history.pushState(null, '');
  stay();
  window.addEventListener('popstate', () => {
    stay();
    press();
  });
}
