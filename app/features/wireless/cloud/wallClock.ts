import { getSpecificTZDateTime, inZone } from '#/core/helpers/timezone';

/** A date whose clock on the phone shows what clocks in the zone show at that moment: pickers know the phone's zone only. */
export const wallClock = (time: number, zone?: string): Date => {
  const shown = inZone(time, zone);
  return new Date(shown.year(), shown.month(), shown.date(), shown.hour(), shown.minute());
};

const NIGHT_HOUR = 3;

/** The next night, when fewest people use the Wi-Fi, as `wallClock` gives it. */
export const nextNight = (zone?: string): Date => {
  const now = wallClock(Date.now(), zone);
  const night = new Date(now.getFullYear(), now.getMonth(), now.getDate(), NIGHT_HOUR);
  if (night <= now) night.setDate(night.getDate() + 1);
  return night;
};

/** "Europe/Paris(GMT+01:00)"; a zone that is called by its offset stands alone. */
export const zoneText = (zone: string): string => {
  const offset = `GMT${`${getSpecificTZDateTime(zone)}`.slice(-6)}`;
  return zone === offset ? zone : `${zone}(${offset})`;
};
