/** Every screen of the app by its route key. */
export type RouteKey = string;

/** What a screen is opened with. */
export interface SceneInputs {
  lastPage?: unknown;
  lastActivePage?: unknown;
  goToPage?: unknown;
  [input: string]: unknown;
}
