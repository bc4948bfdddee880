import { getSpecificTZDateTime } from '#/core/helpers/timezone';
import { getPhoneTimeZone } from '#/platform/phone';

/** The phone's time zone as devices and records name it: "Asia/Kolkata", "GMT+05:30". */
export const phoneZone = () => {
  const zonename = getPhoneTimeZone();
  return { zonename, timezone: `GMT${`${getSpecificTZDateTime(zonename)}`.slice(-'+00:00'.length)}` };
};
