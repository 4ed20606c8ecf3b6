/**
 * Looks for patients in the hospital's record system. These two requests go past the queue: a search is stopped as
 * soon as somebody types on.
 */
import {envVars} from '@/core/config';
import type {RequestResult} from '@/core/queue';
import {send} from '@/core/queue/transport';

const GIVE_UP = 60_000;

let bearer: string | undefined;
let search: AbortController | undefined;

const get = (path: string, payload?: Record<string, string>, signal?: AbortSignal): Promise<RequestResult> =>
  send({method: 'GET', url: `${envVars.API}${path}`, payload, bearer, signal, timeout: GIVE_UP});

export const ExternalPatientApi = {
  /** Every request after this is made in the name of the token's user. */
  configure(token: string): void {
    bearer = token;
  },

  /** The user has signed out. */
  forgetToken(): void {
    bearer = undefined;
    this.cancelRequest();
  },

  getPatientList: () => get('/external/patient/list'),

  searchEmrPatient(query: string) {
    search = new AbortController();
    return get('/external/search', {query}, search.signal);
  },

  /** Stops the latest search: it ends with the problem "CANCEL_ERROR". */
  cancelRequest(): void {
    search?.abort();
  },
};
