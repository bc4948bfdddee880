import { getSpecificTZDateTime, inZone } from '#/core/helpers/timezone';

/** Returns a date that reads on the phone as `time` reads in the zone: pickers only know the phone's zone. */
export const wallClock = (time: number, zone?: string): Date => {
  const date = inZone(time, zone);
  return new Date(date.year(), date.month(), date.date(), date.hour(), date.minute());
};

const NIGHT_HOUR = 3;

/** The next night, when few people use the Wi-Fi, in the form of `wallClock`. */
export const nextNight = (zone?: string): Date => {
  const now = wallClock(Date.now(), zone);
  const night = new Date(now.getFullYear(), now.getMonth(), now.getDate(), NIGHT_HOUR);
  if (night <= now) night.setDate(night.getDate() + 1);
  return night;
};

/** "Europe/Paris(GMT+01:00)"; a zone that is named by its offset stays as it is. */
export const zoneText = (zone: string): string => {
  const offset = `GMT${`${getSpecificTZDateTime(zone)}`.slice(-6)}`;
  return zone === offset ? zone : `${zone}(${offset})`;
};
