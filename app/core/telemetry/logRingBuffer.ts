import { withoutSecrets } from '#/core/telemetry/secretFields';

let lines: unknown[] = [];
let capacity = 500;

/** The console's own log function is handed over too, for whoever wants to keep it; the buffer doesn't write there. */
export const logInit = (_log: unknown, most = 500) => {
  capacity = most;
};

/** Keeps the line, and drops the oldest ones beyond the capacity. Texts come with their secrets masked. */
export const pushLog = (line?: unknown) => {
  if (line === undefined || line === null) return;
  lines.push(typeof line === 'object' ? JSON.stringify(withoutSecrets(line)) : line);
  if (lines.length > capacity) lines = lines.slice(-capacity);
};

/** A copy of the lines; those of the regular list of networks only when `all` is set. */
export const dumpList = (newestFirst = false, all = false): unknown[] => {
  const copy = lines.filter((line) => all || !`${line}`.includes('networks/list/key/'));
  return newestFirst ? copy.reverse() : copy;
};

export const clearLogs = () => {
  lines = [];
};
