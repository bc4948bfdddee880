import { testPages } from './testPages';

testPages({
  hotel: {
    lnid: 'harborview0001',
    roads: [
      '',
      'tab IPTV',
      'tab Crowded places',
      'tab Crowded places > Place 1',
      'Find out why',
      'Switches, ',
      'Switches, > Core switch',
      'Switches, > Core switch > Details',
      'Switches, > Core switch > 2',
      'Switches, > Core switch > VLANs',
      'Switches, > Core switch > Aggregate ports',
      'Switches, > Core switch > Layer-3 interfaces',
      'Switches, > Core switch > Layer-3 interfaces > Add an interface',
      'Switches, > Core switch > Static routes',
      'Switches, > Core switch > Static routes > Add a route',
      'Switches, > Core switch > Cable test',
      'DHCP snooping',
      'All tools > Roaming',
      'All tools > Roaming > Set up',
      'All tools > Allow and deny',
      'All tools > DHCP snooping',
    ],
  },
  'hotel, with an access controller': {
    lnid: 'harborview0001',
    begin: ({ devices }) => {
      const gateway = devices.find(({ hostName }) => hostName === 'Hotel gateway');
      Object.assign(gateway ?? {}, { productType: 'DUX', productClass: 'DUX30' });
    },
    roads: ['', 'All tools > Load balancing', 'All tools > Load balancing > Create a group'],
  },
});
