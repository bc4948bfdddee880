/** The schedule that says when the Wi-Fi is on. */
export const WIFI_HOURS = 0;
/** The schedule that says when the Wi-Fi's radios are quiet. */
export const QUIET_HOURS = 1;

export type SetType = typeof WIFI_HOURS | typeof QUIET_HOURS;

/** The icons and texts of the two schedules. */
export const kinds = {
  [WIFI_HOURS]: {
    icon: 'wifi',
    title: 'healtMode.wifiTitle',
    content: 'healtMode.wifiContent',
    none: 'healtMode.wifiAlways',
    empty: 'healtMode.empty',
    clear: 'healtMode.clearAskWifi',
  },
  [QUIET_HOURS]: {
    icon: 'spa',
    title: 'healtMode.powerTitle',
    content: 'healtMode.powerContent',
    none: 'healtMode.powerNever',
    empty: 'healtMode.emptyPower',
    clear: 'healtMode.clearAskPower',
  },
} as const;
