import { cloudChangesOf, cloudFaultsOf, cloudFormOf } from '#/features/netSettings/cloudWifi/cloudSsidForm';
import {
  addSsid,
  type CloudSsidDraft,
  changeSsid,
  deleteSsid,
  findTemplate,
  readSsids,
} from '#/features/netSettings/cloudWifi/cloudSsids';
import { saveGuestPage } from '#/model/settings/guestPage';
import { type Change, type Changes, inForm } from './Change';
import { PASSWORDS, unused, VLANS, WIFIS } from './choices';

// The Wi-Fis of a project that was made on the cloud's own pages.

const vlans = ({ vlanId }: { vlanId: string }) => [vlanId, ...VLANS];

const add: Change = async ({ network, pick }) => {
  const home = await findTemplate(network);
  const names = (await readSsids(network, home)).map((ssid) => ssid.ssidName);
  const ssidName = unused(WIFIS, names);
  const first = cloudFormOf();
  const tries: CloudSsidDraft = { earlierTries: [] };
  return inForm(async () => {
    const vlanId = pick(vlans(first));
    const form = { ...first, ssidName: ssidName ?? '', password: PASSWORDS[0] ?? '', vlanId };
    if (!ssidName || Object.keys(cloudFaultsOf(form)).length) return undefined;
    const save = async () => {
      const ssid = { ...cloudChangesOf(form, undefined, tries.earlierTries), ssidName };
      const wlanId = await addSsid(network, home, ssid, tries);
      await saveGuestPage(network, Number(wlanId), ssidName, true);
    };
    return { told: `add the Wi-Fi ${ssidName}, VLAN ${vlanId}`, about: [ssidName], save };
  });
};

const edit: Change = async ({ network, pick }) => {
  const home = await findTemplate(network);
  const ssid = pick(await readSsids(network, home));
  if (!ssid) return undefined;
  const first = cloudFormOf(ssid);
  const { ssidName } = ssid;
  const tries: CloudSsidDraft = { earlierTries: [] };
  return inForm(async () => {
    const isBack = tries.earlierTries.length > 0 && pick([true, false]);
    const form = isBack ? first : { ...first, password: pick(PASSWORDS), vlanId: pick(vlans(first)) };
    const changes = () => cloudChangesOf(form, ssid, tries.earlierTries);
    if (Object.keys(cloudFaultsOf(form, ssid)).length || !Object.keys(changes()).length) return undefined;
    return {
      told: `${ssidName}: ${isBack ? 'the old' : 'another'} password, VLAN ${form.vlanId}`,
      about: [ssidName],
      save: () => changeSsid(network, home, ssid, changes(), tries),
    };
  });
};

const remove: Change = async ({ network, pick }) => {
  const home = await findTemplate(network);
  const removedSsid = pick((await readSsids(network, home)).slice(1));
  if (!removedSsid) return undefined;
  const tries = { earlierTries: [] };
  const save = () => deleteSsid(network, home, removedSsid, tries);
  return { told: `delete ${removedSsid.ssidName}`, about: [removedSsid.ssidName], save };
};

export const cloudWifi: Changes = { 'cloud.addWifi': add, 'cloud.wifi': edit, 'cloud.deleteWifi': remove };
