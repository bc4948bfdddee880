import dayjs from 'dayjs';
import { logInit, pushLog } from '#/core/telemetry/logRingBuffer';
import { withoutSecretsInCall } from '#/core/telemetry/secretFields';

const maskSecrets = (args: unknown[]): unknown[] => {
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
    const parts = maskSecrets(args);
    if (typeof parts[0] !== 'string' || !/%c|log end/.test(parts[0])) {
      const texts = parts.filter((part) => part !== undefined && part !== null).map(asText);
      pushLog(`[${dayjs().format('HH:mm:ss:SSS')}]${texts.join('')}`);
    }
    log(...parts);
  };
  console.warn = (...args: unknown[]) => warn(...maskSecrets(args));
  console.error = (...args: unknown[]) => error(...maskSecrets(args));
};
