import type {Transport} from './transport';
import type {RequestResult} from './types';

const headers = {'Cache-Control': 'no-cache, no-store, must-revalidate', Pragma: 'no-cache', Expires: '0'};

/** Asks the server itself, without the token; no cache may answer in its place. */
export const ping = (transport: Transport, url: string, timeout: number): Promise<RequestResult> =>
  transport({method: 'GET', url, headers, timeout});
