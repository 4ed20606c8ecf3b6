/**
 * The app's one log. Lines go to the console by level and, while logging is on, into a text that problem
 * reports attach. No secret gets in: records lose the fields that hold one.
 */
import {storeSet} from '@/platform/storage';

import {localIsoText} from './time';

const LINE_END = '<br>\r\n';
const STORED_AS = 'logData';

/** The console level from which on a level is printed. */
const PRINTED_FROM = {INFO: 4, DEBUG: 3, WARNING: 2, ERROR: 1, CRITICAL: 1};
type Level = keyof typeof PRINTED_FROM;

const SECRETS = new Set([
  'authorization',
  'bearer',
  'token',
  'password',
  'old_password',
  'new_password',
  'pin',
  'nonce',
  'cog_token',
]);

let enabled = false;
let consoleLevel = 4;
let deviceLog = '';
let writing: Promise<void> | undefined;

const withoutSecrets = (name: string, value: unknown) => (SECRETS.has(name.toLowerCase()) ? '' : value);

function textOf(message: unknown): string | undefined {
  if (typeof message === 'string') return message;
  try {
    return JSON.stringify(message, withoutSecrets);
  } catch {
    return undefined; // refers to itself
  }
}

function log(level: Level, message: unknown): void {
  if (!enabled && consoleLevel < PRINTED_FROM[level]) return;
  const text = textOf(message);
  if (text === undefined) return;
  const line = `[${localIsoText()}] ${level} ${text}`;
  if (enabled) {
    deviceLog += line + LINE_END;
    store();
  }
  print(level, line);
}

function print(level: Level, line: string): void {
  // eslint-disable-next-line no-console -- the one place that prints
  if (consoleLevel >= PRINTED_FROM[level]) console.log(line);
}

/** One write at a time; what came meanwhile follows in the next. */
function store(): void {
  if (writing) return;
  const written = deviceLog;
  writing = storeSet(STORED_AS, written)
    .catch((error: Error) => {
      // eslint-disable-next-line no-console -- a log line would try to store itself
      if (enabled) console.log(error.message);
    })
    .then(() => {
      writing = undefined;
      if (deviceLog !== written) store();
    });
}

export const Logger = {
  logInfo: (message: unknown): void => log('INFO', message),
  logDebug: (message: unknown): void => log('DEBUG', message),
  logWarning: (message: unknown): void => log('WARNING', message),
  logError: (message: unknown): void => log('ERROR', message),
  logCritical: (message: unknown): void => log('CRITICAL', message),
  getLogData: (): string => deviceLog,
  /** Switching it off empties the log. */
  setLoggingEnabled(flag: boolean): void {
    if (!flag) {
      deviceLog = '';
      store();
    }
    enabled = flag;
  },
  /** 0 prints nothing, 4 everything. */
  setLogLevel(level: number): void {
    consoleLevel = level;
  },
};

/** A message to the support team, with the log under it. */
export const withLog = (message: string): string => [message, '', 'Logs', '', deviceLog].join(LINE_END);

/**
 * Logs a failed request: a fixed text, why, and the server's status. Never the request or the answer: reports that attach
 * the log must name nobody.
 */
export function logFailure(text: string, failure: unknown): void {
  const {problem, status} = (failure ?? {}) as {problem?: string; status?: number};
  const reason = problem ?? (failure instanceof Error ? failure.name : undefined);
  const parts = [text.trimEnd(), reason, status];
  Logger.logError(parts.filter((part) => part != null).join(' '));
}
