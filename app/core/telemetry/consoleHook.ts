import dayjs from 'dayjs';
import { logInit, pushLog } from '#/core/telemetry/logRingBuffer';
import { withoutSecretsInCall } from '#/core/telemetry/secretFields';

const open = (args: unknown[]): unknown[] => {
  try {
    return withoutSecretsInCall(args);
  } catch (error) {
    return ['a line that cannot be logged', String(error)];
  }
};

const asText = (part: unknown) =>
  typeof part === 'object' && !(part instanceof Error) ? JSON.stringify(part) : String(part);

/** Copies each line of `console.log` to the log buffer, and masks the secrets in both. */
export const installConsoleHook = () => {
  const { log, warn, error } = console;
  logInit(log);
  console.log = (...args: unknown[]) => {
    const parts = open(args);
    if (typeof parts[0] !== 'string' || !/%c|log end/.test(parts[0])) {
      const given = parts.filter((part) => part !== undefined && part !== null);
      pushLog(`[${dayjs().format('HH:mm:ss:SSS')}]${given.map(asText).join('')}`);
    }
    log(...parts);
  };
  console.warn = (...args: unknown[]) => warn(...open(args));
  console.error = (...args: unknown[]) => error(...open(args));
};
