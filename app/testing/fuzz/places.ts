import { isSwitch, switchSettingsOf } from '../../../simulator/site/switches';
import { HOTEL, LIBRARY, leadLibrary, OFFICE } from '../faultInjection/places';
import { allNetworks } from './allNetworks';
import { allTools } from './allTools';
import type { StartingPoint } from './Change';
import { cloudWifi } from './cloudWifi';
import { homePages } from './homePages';
import { noGateway } from './noGateway';
import { programmes } from './programmes';
import { projectPage } from './projectPage';
import { router } from './router';
import { switches } from './switches';

const changes = { ...projectPage, ...programmes, ...allTools, ...switches, ...allNetworks };

const library = { lnid: LIBRARY, wifi: 'City Library', site: 'kuma' } as const;
const office = { lnid: OFFICE, wifi: 'MapleStreet', changes };

export const places: Record<string, StartingPoint> = {
  office,
  'office-vlans': {
    ...office,
    begin: ({ devices }) => {
      for (const device of devices) if (isSwitch(device)) switchSettingsOf(device).vlanMode = 'MANAGE';
    },
  },
  hotel: {
    ...{ lnid: HOTEL, wifi: 'HarborView-Staff', changes },
    // Setting up all networks at once needs all devices online.
    begin: ({ devices }) => {
      for (const device of devices) if (device.networkId === HOTEL) device.status = 'ON';
    },
  },
  villa: { lnid: 'cedarlane00001', wifi: 'CedarLane', changes },
  depot: { lnid: 'twinrivers0001', wifi: 'TwinRivers', site: 'twoLines', changes },
  clinic: { lnid: 'riverside00001', wifi: 'Riverside', changes: { ...changes, ...router } },
  'library-gateway': { ...library, changes },
  library: {
    ...library,
    begin: leadLibrary,
    changes: { ...allTools, ...switches, ...noGateway, ...cloudWifi },
  },
  home: {
    ...{ lnid: 'birchroad00007', wifi: 'BirchRoad7', edition: 'homeIntl', account: 'owner@example.com' },
    changes: homePages,
  },
};
