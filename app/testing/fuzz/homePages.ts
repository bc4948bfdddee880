import { changeWifis, readWifi } from '#/features/netSettings/wifi/changeWifis';
import { type HomeWifiForm, homeFaultsOf, homeFormOf, on5G, withName } from '#/features/netSettings/wifi/homeForm';
import { saveHomeWifi } from '#/features/netSettings/wifi/saveHomeWifi';
import { endHomeGuests } from '#/features/sceneApps/access/guests/homeGuests';
import { setHealthTimes } from '#/home/scene/health/healthTimes';
import { formatHomeWifiConfig } from '#/model/settings/wirelessConfigApi';
import type { Flag } from '#/services/Flag';
import type { Change, Changes } from './Change';
import { listOf, PASSWORDS } from './choices';

// The home owners' pages.

const namesOf = ({ g2SsidName, g5SsidName }: HomeWifiForm) => [g2SsidName, g5SsidName].filter(Boolean);

/**
 * Gives the Wi-Fi of the family, of its smart devices or of its guests another password, and perhaps a name for each
 * band.
 */
const changeWifi: Change = async ({ network, pick }) => {
  const groups = formatHomeWifiConfig(await readWifi(network, true));
  const group = pick(groups);
  if (!group) return undefined;
  const before = homeFormOf(group);
  const name = before.g2SsidName || 'Garden';
  const password = pick(PASSWORDS.filter((otherPassword) => otherPassword !== before.ssid.password));
  const isSplit = pick([false, true]);
  const form = withName({ ...before, isDualfrequency: !isSplit, g5SsidName: isSplit ? on5G(name) : '' }, name);
  form.ssid = { ...form.ssid, encryptionMode: 'wpa_wpa2-psk', password };
  const otherGroups = groups.filter((otherGroup) => otherGroup !== group);
  if (Object.keys(homeFaultsOf(form, otherGroups, before)).length) return undefined;
  return {
    description: `${name}: ${listOf(['another password', isSplit && 'a name for each band'])}`,
    about: [...namesOf(before), ...namesOf(form)],
    isThorough: true,
    save: () => saveHomeWifi(network, true, group.type, before, form),
  };
};

/** Switches one of these Wi-Fis on or off. */
const onAir: Change = async ({ network, pick }) => {
  const group = pick(formatHomeWifiConfig(await readWifi(network, true)).filter(({ ssidList }) => ssidList.length));
  const [firstSsid] = group?.ssidList ?? [];
  if (!group || !firstSsid) return undefined;
  const enable: Flag = `${`${firstSsid.enable}` === 'false'}`;
  const own = group.ssidList.map(({ ssidName }) => ssidName);
  const save = () =>
    changeWifis(network, true, (currentSsids) =>
      currentSsids.map((ssid) => (own.includes(ssid.ssidName) ? { ...ssid, enable } : ssid)),
    );
  return { description: `${own}: ${enable === 'true' ? 'on' : 'off'}`, about: own, isThorough: true, save };
};

const endGuests: Change = async ({ network }) => {
  const guests = formatHomeWifiConfig(await readWifi(network, true)).find(({ type }) => type === 'guest');
  if (!guests?.ssidList.length) return undefined;
  const about = guests.ssidList.map(({ ssidName }) => ssidName);
  return { description: `end ${about}`, about, save: () => endHomeGuests(network, true) };
};

/** Switches all Wi-Fis of the home off at night, or always on. */
const hours: Change = async ({ network, pick }) => {
  const about = (await readWifi(network, true)).map(({ ssidName }) => ssidName);
  const time = pick([{ mon: [['06:00', '22:00']] } satisfies Parameters<typeof setHealthTimes>[2], undefined]);
  return {
    description: time ? 'quiet nights' : 'always on',
    about,
    isThorough: true,
    save: () => setHealthTimes(network, 0, time),
  };
};

export const homePages: Changes = {
  'home.wifi': changeWifi,
  'home.onAir': onAir,
  'home.endGuests': endGuests,
  'home.hours': hours,
};
