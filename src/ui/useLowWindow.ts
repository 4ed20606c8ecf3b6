import {useWindow} from '@/platform/sizes';

/** Whether the window is low, as on a phone held sideways. Only what is read or pressed should take height then. */
export function useLowWindow(): boolean {
  const {width, height} = useWindow();
  return height < 500 && width > height;
}

/** Whether there is more room beside a page than under it. */
export function useSideways(): boolean {
  const {width, height} = useWindow();
  return width > height;
}
