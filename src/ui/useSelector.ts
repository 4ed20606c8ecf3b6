import {useSelector as useReduxSelector} from 'react-redux';

import type {StoreState} from '@/core/store';

/** Reads the state. The component is redrawn only when the value that it reads changes. */
export const useSelector = useReduxSelector.withTypes<StoreState>();
