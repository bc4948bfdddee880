import { testPages } from './testPages';

testPages({
  'the projects': { fromStart: true, roads: [''] },
  'an installer': {
    roads: [
      'tab Shared with me',
      'Me',
      'Me > Manage',
      'Me > Manage > Manage staff',
      'Me > Manage > Manage staff > Priya Nair',
      'Me > Manage > Service provider',
      'Me > Manage > Sales authorisation',
      'Me > Check in to an event',
      'Me > Partner programme',
      'Me > Partner programme > Become a partner',
      'Me > Partner programme > Become a sub-account',
      'Me > Partner programme > My coupons',
    ],
  },
  'an installer in China': {
    edition: 'default',
    roads: [
      'Me',
      'Me > Messages',
      'Me > Alex Moreno',
      'Me > Brightline Networks',
      'Me > Brightline Networks > Brightline Networks',
      'Me > Brightline Networks > Manage staff',
      'Me > Brightline Networks > Manage staff > Priya Nair',
      'Me > Brightline Networks > Sales authorisation',
      'Me > Brightline Networks > Hand company over',
      'Me > Points',
      'Me > Account and security',
      'Me > Service provider',
      'Me > Firmware on this phone',
      'Me > Firmware on this phone > Upgrade a new access point',
      'Me > Questions and answers',
    ],
  },
  'the partners of a distributor': {
    account: 'rina@example.com',
    roads: [
      'Me',
      'Me > Partner programme',
      'Me > Partner programme > Sub-accounts',
      'Me > Partner programme > Become a sub-account',
      'Me > Partner programme > Your contact',
      'Me > Partner programme > Registered partners',
    ],
  },
});
