import {useSelector as useReduxSelector} from 'react-redux';

import type {StoreState} from '@/core/store';

/** Reads the state; the component is drawn again only when what it read has changed. */
export const useSelector = useReduxSelector.withTypes<StoreState>();
