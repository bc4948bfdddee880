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

/** Adds a Wi-Fi through the cloud, in a random VLAN. */
const addWifi: Change = async ({ network, pick }) => {
  const template = await findTemplate(network);
  const names = (await readSsids(network, template)).map((ssid) => ssid.ssidName);
  const ssidName = unused(WIFIS, names);
  const firstForm = cloudFormOf();
  const draft: CloudSsidDraft = { earlierTries: [] };
  return inForm(async () => {
    const vlanId = pick(vlans(firstForm));
    const form = { ...firstForm, ssidName: ssidName ?? '', password: PASSWORDS[0] ?? '', vlanId };
    if (!ssidName || Object.keys(cloudFaultsOf(form)).length) return undefined;
    const save = async () => {
      const ssid = { ...cloudChangesOf(form, undefined, draft.earlierTries), ssidName };
      const wlanId = await addSsid(network, template, ssid, draft);
      await saveGuestPage(network, Number(wlanId), ssidName, true);
    };
    return { description: `add the Wi-Fi ${ssidName}, VLAN ${vlanId}`, about: [ssidName], save };
  });
};

/** Gives a Wi-Fi another password and VLAN through the cloud. After a failure the user may want the old ones back. */
const editWifi: Change = async ({ network, pick }) => {
  const template = await findTemplate(network);
  const ssid = pick(await readSsids(network, template));
  if (!ssid) return undefined;
  const firstForm = cloudFormOf(ssid);
  const { ssidName } = ssid;
  const draft: CloudSsidDraft = { earlierTries: [] };
  return inForm(async () => {
    const isBack = draft.earlierTries.length > 0 && pick([true, false]);
    const form = isBack ? firstForm : { ...firstForm, password: pick(PASSWORDS), vlanId: pick(vlans(firstForm)) };
    const changes = () => cloudChangesOf(form, ssid, draft.earlierTries);
    if (Object.keys(cloudFaultsOf(form, ssid)).length || !Object.keys(changes()).length) return undefined;
    return {
      description: `${ssidName}: ${isBack ? 'the old' : 'another'} password, VLAN ${form.vlanId}`,
      about: [ssidName],
      save: () => changeSsid(network, template, ssid, changes(), draft),
    };
  });
};

const remove: Change = async ({ network, pick }) => {
  const template = await findTemplate(network);
  const removedSsid = pick((await readSsids(network, template)).slice(1));
  if (!removedSsid) return undefined;
  const draft = { earlierTries: [] };
  const save = () => deleteSsid(network, template, removedSsid, draft);
  return { description: `delete ${removedSsid.ssidName}`, about: [removedSsid.ssidName], save };
};

export const cloudWifi: Changes = { 'cloud.addWifi': addWifi, 'cloud.wifi': editWifi, 'cloud.deleteWifi': remove };
