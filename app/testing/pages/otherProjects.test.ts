import { testPages } from './testPages';

testPages({
  villa: { lnid: 'cedarlane00001', roads: ['', 'Devices online > Villa router', 'All tools > Wi-Fi'] },
  clinic: {
    lnid: 'riverside00001',
    roads: [
      '',
      'tab Internet lines',
      'tab Routes',
      'Devices online > Clinic-router',
      'Devices online > Clinic-router > tab Ports',
      'Devices online > Ward',
      'All tools > VPN',
      'All tools > VPN > mia',
      'All tools > VPN > Basic settings',
      'All tools > VPN > Data for the users',
      'All tools > Timed restart',
      'Firmware upgrade',
      'Firmware upgrade > Last upgrade',
    ],
  },
  depot: {
    lnid: 'twinrivers0001',
    site: 'twoLines',
    roads: [
      '',
      'tab Internet lines',
      'tab Routes',
      'tab Bandwidth',
      'tab Bandwidth alarm',
      'All tools > Internet access',
    ],
  },
  quarry: {
    lnid: 'quarrylink0001',
    roads: [
      '',
      'Gatehouse',
      'Gatehouse > Gatehouse',
      'Gatehouse > Gatehouse > Channel',
      'Gatehouse > Gatehouse > Distance',
      'Gatehouse > Gatehouse > Address',
      'Names',
      'Wi-Fi for managing',
      'Password',
      'Firmware upgrade',
    ],
  },
  harbour: { lnid: 'harbourwall001', site: 'bridges', roads: ['type Network-2026 > OK'] },
  'office in China': {
    lnid: 'maplestreet001',
    edition: 'default',
    roads: ['', 'All tools > Auto-tune', 'All tools > Cloud printing', 'Cameras'],
  },
});
