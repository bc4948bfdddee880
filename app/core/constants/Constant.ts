import { settings } from '#/core/settings';

/** The MAC prefixes of the maker's own devices. */
const TOLVAROUI = [
  '02:4F:10',
  '02:4F:11',
  '02:4F:12',
  '06:5B:20',
  '06:5B:21',
  '06:5B:22',
  '0A:71:30',
  '0A:71:31',
  '0A:71:32',
  '0E:8C:40',
  '0E:8C:41',
  '0E:8C:42',
  '12:A3:50',
  '12:A3:51',
  '16:B9:60',
  '16:B9:61',
  '1A:D5:70',
  '1A:D5:71',
];

export const Constant = {
  RADIO_BUTTON_CLICK: 'RadioButtonClick',
  TOLVAROUI,
  /** The same prefixes in the cloud's notation. */
  TOLVAROUINIMBO: TOLVAROUI.map((prefix) => {
    const digits = prefix.replaceAll(':', '').toLowerCase();
    return `${digits.slice(0, 4)}.${digits.slice(4)}`;
  }),
  get APPTYPE() {
    return settings.edition;
  },
  /** False in the home owners' international edition too. */
  isIntlVersion: () => settings.edition === 'intl',
  /** Used if no DNS server is given. */
  publicDns: () => (settings.edition === 'intl' ? '8.8.8.8' : '114.114.114.114'),
  /** The installers' editions; the other two are the home owners'. */
  isVanloApp: () => settings.edition === 'intl' || settings.edition === 'default',
  isHomeApp: () => settings.edition === 'homeIntl' || settings.edition === 'homeDefault',
};
