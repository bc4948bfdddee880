import { testPages } from './testPages';

const owner = { edition: 'homeIntl', account: 'owner@example.com' } as const;

testPages({
  'a home': { ...owner, fromStart: true, roads: [''] },
  'a home owner': {
    ...owner,
    roads: [
      'tab With limits',
      'Bedroom TV',
      'Birch Road 7, choose another home > Garden Street 3',
      "Birch Road 7, choose another home > Garden Street 3 > Set limits, Olivia's tablet",
      'Birch Road 7, choose another home > Mill Lane 12',
      'Birch Road 7, choose another home > Lake cabin',
      'Family',
      "Family > Children's limits",
      'Family > Guest Wi-Fi',
      'Family > Wi-Fi hours',
      'Family > Wi-Fi hours > When the Wi-Fi is on',
      'Family > Wi-Fi hours > Low-power hours',
      'Family > Kept off my Wi-Fi',
      'Family > Game boost',
      'Family > Cloud printing',
      "Family > Children's limits > Website filter",
      'Family > Smart home Wi-Fi',
      'Network',
      'Network > Change',
      'Network > Internet access',
      'Network > Routers',
      'Network > Routers > Living room',
      'Network > Local network',
      'Network > Firmware upgrade',
      'Network > Restart',
      'Sofia Berg',
      'Sofia Berg > Sofia Berg',
      'Sofia Berg > Share this home',
      'Sofia Berg > Share this home > Share Wi-Fi',
    ],
  },
  'a home in China': {
    edition: 'homeDefault',
    account: 'owner@example.com',
    roads: ['Family', 'Network', 'Sofia Berg'],
  },
});
