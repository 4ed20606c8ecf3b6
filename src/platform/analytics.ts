type AnalyticsRecord =
  | {kind: 'screen'; name: string}
  | {kind: 'user'; name: string; value: string}
  | {kind: 'event'; name: string; parameters: Record<string, unknown>};

const KEPT = 500;
const records: AnalyticsRecord[] = [];

/** No analytics service is set up: the latest records stay in memory and leave with the app. */
function keep(record: AnalyticsRecord): void {
  records.push(record);
  if (records.length > KEPT) records.shift();
}

export function recordScreen(name: string): void {
  keep({kind: 'screen', name});
}

export function recordUserProperty(name: string, value: string): void {
  keep({kind: 'user', name, value});
}

export function recordEvent(name: string, parameters: Record<string, unknown>): void {
  keep({kind: 'event', name, parameters});
}

export function analyticsRecords(): readonly AnalyticsRecord[] {
  return records;
}
