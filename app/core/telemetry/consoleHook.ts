import dayjs from 'dayjs';
import { logInit, pushLog } from '#/core/telemetry/logRingBuffer';
import { withoutSecretsInCall } from '#/core/telemetry/secretFields';

const asText = (part: unknown) =>
  typeof part === 'object' && !(part instanceof Error) ? JSON.stringify(part) : String(part);

/** From now on every line of the console also goes to the log buffer, and no secret to either. */
export const installConsoleHook = () => {
  const log = console.log;
  logInit(log);
  console.log = (...args: unknown[]) => {
    let open: unknown[];
    try {
      open = withoutSecretsInCall(args);
      const [first] = open;
      if (typeof first !== 'string' || !/%c|log end/.test(first)) {
        const parts = open.filter((part) => part !== undefined && part !== null).map(asText);
        pushLog(`[${dayjs().format('HH:mm:ss:SSS')}]${parts.join('')}`);
      }
    } catch (error) {
      open = ['a line that cannot be logged', String(error)];
    }
    log(...open);
  };
};
