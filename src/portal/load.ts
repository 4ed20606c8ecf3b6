import type {Queued, RequestResult} from '@/core/queue';
import type {Action, Operation} from '@/core/store';

interface States<Data> {
  /** While the request is under way. */
  loading?: readonly Action[];
  /** What the answer changes. All of it is worked out first: an answer that can't be read counts as a failure. */
  done?: (data: Data) => readonly Action[];
  failed?: (failure: Partial<RequestResult<string>>) => readonly Action[];
}

/** Sends a request and writes its three states. */
export function load<Data>(
  send: () => Queued<Data>,
  {loading = [], done = () => [], failed = () => []}: States<Data>,
): Operation<Promise<void>> {
  return async (dispatch) => {
    loading.forEach((change) => dispatch(change));
    let changes: readonly Action[];
    try {
      const {data} = await send().promise;
      changes = done(data as Data);
    } catch (failure) {
      changes = failed(failure as Partial<RequestResult<string>>);
    }
    changes.forEach((change) => dispatch(change));
  };
}
