import {useWindow} from '@/platform/sizes';

/** A phone held sideways: nothing may take height that isn't read or pressed. */
export function useLowWindow(): boolean {
  const {width, height} = useWindow();
  return height < 500 && width > height;
}

/** There is more room beside a page than under it. */
export function useSideways(): boolean {
  const {width, height} = useWindow();
  return width > height;
}
