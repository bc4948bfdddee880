/** The icons and texts of the two schedules, by `SetType`. */
export const kinds = {
  0: {
    icon: 'wifi',
    title: 'healtMode.wifiTitle',
    content: 'healtMode.wifiContent',
    none: 'healtMode.wifiAlways',
    empty: 'healtMode.empty',
    clear: 'healtMode.clearAskWifi',
  },
  1: {
    icon: 'spa',
    title: 'healtMode.powerTitle',
    content: 'healtMode.powerContent',
    none: 'healtMode.powerNever',
    empty: 'healtMode.emptyPower',
    clear: 'healtMode.clearAskPower',
  },
} as const;
