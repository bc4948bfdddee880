import { type Endpoints, settings } from '#/core/settings';
import { customizeQrCode } from './paths/customizeQrCode';
import { kestroPath } from './paths/kestroPath';
import { nimbo4Path } from './paths/nimbo4Path';
import { nimboPath } from './paths/nimboPath';
import { partnerIntlPath } from './paths/partnerIntlPath';
import { userManagement } from './paths/userManagement';

const groups = { kestroPath, nimboPath, nimbo4Path, partnerIntlPath, userManagement, customizeQrCode };

type BaseAddresses = Endpoints & { ovraAppID: string; ovraOneKeyAppName: string };

const base = (name: keyof BaseAddresses) => ({
  enumerable: true,
  get: () =>
    name === 'ovraAppID' || name === 'ovraOneKeyAppName' ? settings[name] : (settings.endpoints[name] as string),
});

const names = [...Object.keys(settings.endpoints), 'ovraAppID', 'ovraOneKeyAppName'] as (keyof BaseAddresses)[];

/** All addresses: the bases from the settings, and the paths below them by group. */
export const Urls = Object.defineProperties(
  { ...groups },
  Object.fromEntries(names.map((name) => [name, base(name)])),
) as typeof groups & Readonly<BaseAddresses>;
