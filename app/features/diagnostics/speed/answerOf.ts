import type { MeasurementChannel, MeasurementEvents } from '#/platform/measurement';
import { speedTestAddListener } from '#/services/device/measurement';

/**
 * Starts a measurement with `begin`, and returns its answer, or undefined if none comes in time. `event` and
 * `channel`: where the answer arrives.
 */
export const answerOf = <E extends keyof MeasurementEvents>(
  event: E,
  channel: MeasurementChannel,
  begin: () => void,
  timeoutMs = 5000,
): Promise<MeasurementEvents[E] | undefined> =>
  new Promise((resolve) => {
    const end = (answer?: MeasurementEvents[E]) => {
      clearTimeout(timer);
      listener.remove();
      resolve(answer);
    };
    const timer = setTimeout(end, timeoutMs);
    const listener = speedTestAddListener(event, channel, end);
    begin();
  });
