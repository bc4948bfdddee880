import { testPages } from './testPages';

const lnid = 'maplestreet001';

testPages({
  office: {
    lnid,
    roads: [
      '',
      'tab Guest Wi-Fi',
      'tab Internet lines',
      'tab Routes',
      'tab Routes > 192.168.10.1',
      'tab Bandwidth',
      'tab Bandwidth > Internet line WAN',
      'tab Bandwidth alarm',
      'tab Addresses',
      'tab Addresses > Tills',
      'tab Addresses > Tills > tab Clients',
      'tab Addresses > Add a range',
      'tab Access rules',
      'tab Wi-Fi by QR code',
      'tab Wi-Fi by QR code > Make a poster',
      'tab Wi-Fi by QR code > Customise',
      'tab Cameras',
      'tab Cameras > tab Recorders',
      'tab Remote access',
      'tab Remote access > Change',
      'tab Remote office',
      'tab Cloud printing',
      'tab Settings',
      'Clients now',
      "Clients now > Emma's phone",
      'Clients now > Show',
      'Clients now > Show > MapleStreet',
      'Clients now > Show > MapleStreet > Add a client',
      'Devices online',
      'Devices online > Office gateway',
      'Devices online > Office switch',
      'Devices online > Reception',
      'Add a Wi-Fi',
      'Add a wired network',
      'Add a wired network > Devices',
      'Set up all networks at once',
      'Set up all networks at once > Main Wi-Fi',
      'Set up all networks at once > Add a Wi-Fi',
      'Cameras',
      'Cameras > tab On recorders',
      'Cameras > Corridor camera',
      'Acceptance check',
      'Add a device',
      'Firmware upgrade',
    ],
  },
  'office, with what earlier pages have read': {
    lnid,
    fromStart: true,
    roads: [
      'MapleStreet-Visitors',
      'MapleStreet',
      'Set up all networks at once > Next > Next',
      'Set up all networks at once > Next > Next > IPTV',
      'Set up all networks at once > Next > Next > Wi-Fi times',
      'Set up all networks at once > Next > Next > Bandwidth control',
      'Set up all networks at once > Next > Add a wired network',
    ],
  },
  'office, no upgrade running': {
    lnid,
    begin: ({ networks }) => {
      for (const { documents } of networks) delete documents.upgradeJobs;
    },
    roads: ['', 'Firmware upgrade', 'All tools > Restart'],
  },
  'office, loop prevention switched off by another user': {
    lnid,
    meanwhile: ({ devices }) => {
      for (const { documents } of devices) if (documents.switching) documents.switching.guard.enable = false;
    },
    roads: ['tab Cameras'],
  },
});
