import { withoutSecrets } from '#/core/telemetry/secretFields';

let lines: unknown[] = [];
let capacity = 500;

/** Sets the capacity. The buffer doesn't write to the console, so it ignores `_log`. */
export const logInit = (_log: unknown, maxLines = 500) => {
  capacity = maxLines;
};

/** Adds a line, and drops the oldest ones beyond the capacity. The secrets in a text must be masked already. */
export const pushLog = (line?: unknown) => {
  if (line === undefined || line === null) return;
  lines.push(typeof line === 'object' ? JSON.stringify(withoutSecrets(line)) : line);
  if (lines.length > capacity) lines = lines.slice(-capacity);
};

/** Returns a copy of the lines; those about the frequent reading of all networks only with `all`. */
export const dumpList = (newestFirst = false, all = false): unknown[] => {
  const copy = lines.filter((line) => all || !`${line}`.includes('networks/list/key/'));
  return newestFirst ? copy.reverse() : copy;
};

export const clearLogs = () => {
  lines = [];
};
