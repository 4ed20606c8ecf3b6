import {useWindowDimensions} from 'react-native';

/** A phone held sideways: nothing may take height that isn't read or pressed. */
export function useLowWindow(): boolean {
  const {width, height} = useWindowDimensions();
  return height < 500 && width > height;
}
