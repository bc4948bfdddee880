import type { MeasurementChannel, MeasurementEvents } from '#/platform/measurement';
import { speedTestAddListener } from '#/services/device/measurement';

/** Starts a measurement. Returns its answer, or undefined if none comes in time. */
export const answerOf = <E extends keyof MeasurementEvents>(
  event: E,
  channel: MeasurementChannel,
  begin: () => void,
  limit = 5000,
): Promise<MeasurementEvents[E] | undefined> =>
  new Promise((resolve) => {
    const end = (answer?: MeasurementEvents[E]) => {
      clearTimeout(timer);
      listener.remove();
      resolve(answer);
    };
    const timer = setTimeout(end, limit);
    const listener = speedTestAddListener(event, channel, end);
    begin();
  });
