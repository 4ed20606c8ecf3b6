import {useWindowDimensions} from 'react-native';

import {isSideways} from '@/platform/sideways';
import {useWindow} from '@/platform/sizes';

/** Whether the window is low, as on a phone held sideways. Only what is read or pressed should take height then. */
export function useLowWindow(): boolean {
  const {height} = useWindow();
  return useSideways() && height < 500;
}

/** Whether there is more room beside a page than under it. An upright phone stays upright while somebody types. */
export const useSideways = (): boolean => isSideways(useWindowDimensions());
