import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { formBaseline } from '#/core/changes/formBaseline';
import { sentences } from '#/core/text/phrases';
import { isHindered, standingsFor } from '#/features/netDetail/toolbox/conditions';
import { getToolMenu, type ToolKey } from '#/features/netDetail/toolbox/toolMenu';
import { readPortWarnings } from '#/features/netSettings/gateway/askToChangeLines';
import { flowFaults, flowFormOf, withFlow } from '#/features/netSettings/gateway/flowForm';
import { readGatewaySettings, saveGateway } from '#/features/netSettings/gateway/gatewayConfig';
import { type LanForm, lanFaults, lanFormOf, withMovedStart } from '#/features/netSettings/gateway/lanForm';
import { lineFault } from '#/features/netSettings/gateway/lines';
import { editsOf, linesFormOf, sharingFault, withCount } from '#/features/netSettings/gateway/linesForm';
import { endRoutesToRemovedLines, removedLinesOf } from '#/features/netSettings/gateway/linesGone';
import { type FormerLans, saveLan } from '#/features/netSettings/gateway/saveLan';
import { readVlanRanges } from '#/features/netSettings/gateway/vlanRanges';
import { readWifi } from '#/features/netSettings/wifi/changeWifis';
import { deleteSsid, type SsidDraft, saveSsid } from '#/features/netSettings/wifi/saveSsid';
import { changesOf, faultsOf, formOf, newForm } from '#/features/netSettings/wifi/ssidForm';
import { isForGuests, isGuestSsid, isOnlyForGuests, mayDelete, whyFull } from '#/features/netSettings/wifi/ssids';
import { findLoopSwitches, isEligible, readSwitch, setLoop } from '#/features/switchTools/network/loops';
import {
  findSnoopSwitches,
  readSnoopSwitch,
  wantedPortsOf,
  withPorts,
  writeSnooping,
} from '#/features/switchTools/network/snooping';
import {
  editPriority5GStatus,
  getPriority5Genable,
  getPriority5GStatus,
} from '#/features/wireless/balance/bandSteering';
import { readRadioState, saveRadioState } from '#/features/wireless/channels/radioWidths';
import { deletePolicies, newRange, readPolicies, savePolicy, timeGroups } from '#/model/clients/appPolicies';
import { entryOf, filterFor, getAllWirelessStaFilter, saveFilter } from '#/model/clients/staFilter';
import { atCloud } from '#/model/cloud/atCloud';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { readWanVlans } from '#/model/scene/readWanVlans';
import { readVlanPools } from '#/model/scene/smart/asking';
import { findLimitSharers, readLimits } from '#/model/scene/smart/limits';
import { setNetworkName } from '#/model/settings/setNetworkName';
import { onSite } from '#/model/signIn.fixture';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { getGroupTemplatesInfo } from '#/services/cloud/configTemplates';
import { type Change, type Changes, type Context, inForm } from './Change';
import { listOf, PASSWORDS, TAKEN_ADDRESSES, unused, VLANS, WIFIS } from './choices';

/** Opens the network's page on site. Fails if the phone isn't on its Wi-Fi. */
export const openOnSite = async ({ sim, network }: Context) => {
  const site = await onSite(sim, network.lnid);
  await perpareCommonData(site, false, false);
  return site;
};

/** Makes a change with a tool, through the cloud or on site. */
const tool =
  (key: ToolKey, change: (target: NetworkTarget, pick: Context['pick']) => ReturnType<Change>): Change =>
  async (context) => {
    const { pick } = context;
    const fromNimbo = pick([true, false]);
    // An earlier change may have taken the phone off its Wi-Fi.
    const network = fromNimbo ? context.network : await openOnSite(context).catch(() => undefined);
    const entry = getToolMenu().find((otherTool) => otherTool.key === key);
    if (!network || !entry) return undefined;
    if (standingsFor(network, fromNimbo)(entry) !== 'here' || isHindered(entry, network, fromNimbo)) return undefined;
    const action = await change({ network, fromNimbo }, pick);
    return action && !fromNimbo ? { ...action, description: `on site, ${action.description}` } : action;
  };

const toolWifi = tool('wifiManage', async ({ network, fromNimbo }, pick) => {
  const [list, wanVlans] = [await readWifi(network, fromNimbo), await readWanVlans(network)];
  const isNew = pick([false, true]);
  const ssid = isNew ? undefined : pick(list);
  const ssidName =
    ssid?.ssidName ??
    unused(
      WIFIS,
      list.map((otherSsid) => otherSsid.ssidName),
    );
  if (!ssidName || (isNew && (whyFull(network, list) || isOnlyForGuests(network, list)))) return undefined;
  const before = ssid && formOf(ssid, isGuestSsid(network, ssid));
  const draft: SsidDraft = { ssid, before, earlierTries: [] };
  return inForm(async () => {
    const vlanId = pick([undefined, ...VLANS, ...new Set(list.map((otherSsid) => `${otherSsid.vlanId || 1}`))]);
    const password = isNew ? PASSWORDS[0] : pick([...PASSWORDS, undefined]);
    const form = {
      ...(before ?? newForm()),
      ssidName,
      ...(vlanId && { vlanId }),
      ...(password && { password, open: false }),
    };
    const changes = changesOf(form, before, fromNimbo, draft.earlierTries);
    if (Object.keys(faultsOf(form, ssid, list, wanVlans)).length || !Object.keys(changes).length) return undefined;
    const oldWifi = ssid && { name: ssidName, vlan: `${ssid.vlanId || 1}`, wlanId: Number(ssid.wlanId) || undefined };
    const sharers = 'vlanId' in changes ? findLimitSharers(await readLimits(network), oldWifi, form.vlanId) : undefined;
    return {
      description: `${isNew ? 'add ' : ''}${ssidName}: ${listOf([password && 'a new password', 'vlanId' in changes && `VLAN ${form.vlanId}`])}`,
      about: [ssidName],
      isWarned: !fromNimbo && form.vlanId !== '1',
      // The form says that the limit of the VLAN's other networks will apply to it.
      ...(sharers?.isTheirs && { limits: { [ssidName]: undefined } }),
      save: () => saveSsid(network, fromNimbo, draft, form),
    };
  });
});

const toolDeleteWifi = tool('wifiManage', async ({ network, fromNimbo }, pick) => {
  const list = await readWifi(network, fromNimbo);
  const removedSsid = pick(list.filter((ssid) => mayDelete(network, list, ssid) && Number(ssid.wlanId) !== 1));
  if (!removedSsid) return undefined;
  const description = `delete ${removedSsid.ssidName}${isForGuests(network, removedSsid) ? ' (guests)' : ''}`;
  const draft = { ssid: removedSsid, earlierTries: [] };
  return {
    description,
    about: [removedSsid.ssidName],
    save: () => deleteSsid(network, fromNimbo, removedSsid, draft),
  };
});

const toolLan = tool('lanSet', async (target, pick) => {
  const { network: ports } = await readGatewaySettings(target, ['network']);
  const before = lanFormOf(ports.lan?.[0]);
  const vlans = await readVlanRanges(target.network).catch(() => []);
  const earlierTries: LanForm[] = [];
  const formerLans: FormerLans = [];
  return inForm(async () => {
    // After a failure, the user may want the old address back.
    const isBack = earlierTries.length > 0 && pick([true, false]);
    const ip = isBack
      ? before.ip
      : pick(['192.168.50.1', '192.168.60.1', ...TAKEN_ADDRESSES].filter((address) => address !== before.ip));
    const form = isBack ? before : withMovedStart({ ...before, ip }, before);
    if (Object.keys(lanFaults(form, before, ports, vlans)).length) return undefined;
    const save = () => {
      const baseline = formBaseline(form, before, earlierTries);
      earlierTries.push(form);
      return saveLan(target, form, baseline, formerLans);
    };
    return { description: `address ${ip}`, about: [], moves: [1], save };
  });
});

const toolBandwidth = tool('flowCtrl', async (target) => {
  const { flowctrl, network: ports } = await readGatewaySettings(target, ['flowctrl', 'network']);
  const openedDocument = structuredClone(flowctrl);
  const before = flowFormOf(openedDocument, ports.wan?.length || 1);
  const earlierTries: (typeof before)[] = [];
  return inForm(async () => {
    // After a failure, the user wants the old setting back.
    const isBack = earlierTries.length > 0;
    const form = { ...before, isOn: isBack ? before.isOn : !before.isOn };
    if (flowFaults(form).some(({ downloadBand, uploadBand }) => downloadBand || uploadBand)) return undefined;
    const save = () => {
      const baseline = formBaseline(form, before, earlierTries);
      earlierTries.push(form);
      return saveGateway(target, { flowctrl: (current) => withFlow(current, form, openedDocument, baseline) });
    };
    return { description: form.isOn ? 'on' : 'off', about: [], isLimiting: form.isOn, save };
  });
});

const toolLines = tool('wanSet', async (target) => {
  const { network, fromNimbo } = target;
  const documents = await readGatewaySettings(target, ['network', 'wantag', 'mllb', 'route_db']);
  const { network: ports, wantag: mayTag, mllb, route_db } = documents;
  const before = linesFormOf(ports, mllb, route_db);
  const form = withCount(before, before.count === 1 ? 2 : 1);
  const surroundings = { lan: ports.lan, mayTag };
  const usedLines = form.lines.slice(0, form.count);
  if (lineFault(usedLines, surroundings, before.lines) ?? sharingFault(form, before)) return undefined;
  const losses = form.count > before.count ? await readPortWarnings(network, fromNimbo, form.count) : [];
  return {
    description: sentences(form.count === 1 ? 'one line.' : 'two lines.', ...losses),
    about: [],
    ...(losses.length && { takesPorts: true }),
    isRuling: true,
    save: async () => {
      await saveGateway(target, editsOf(form, before, !!mayTag));
      await endRoutesToRemovedLines(target, removedLinesOf(form, before));
    },
  };
});

const toolCountry = tool('countryCode', async ({ network, fromNimbo }, pick) => {
  const { countryCode, countries, widths } = await readRadioState(network, fromNimbo);
  const code = pick(countries.map((country) => country.shortName).filter((shortName) => shortName !== countryCode));
  const save = () => saveRadioState(network, fromNimbo, { countryCode: code, widths: { 0: widths[0] } });
  return { description: `radios as in ${code}`, about: [], save };
});

const rangeAround = (address: string) => {
  const block = address.replace(/\d+$/, '');
  return `${block}1-${block}254`;
};

/** Blocks a game in the default network or another one, or removes the rule. */
const toolApps = tool('appBlock', async ({ network, fromNimbo }, pick) => {
  const [rule] = await readPolicies(network, fromNimbo);
  if (rule) {
    return {
      description: 'block nothing',
      about: [],
      isRuling: true,
      save: () => deletePolicies(network, fromNimbo, [rule]),
    };
  }
  const pools = await readVlanPools(network, true);
  const otherAddresses = pools.flatMap(({ vlanId, gwSviIpAddr }) => (vlanId > 1 && gwSviIpAddr ? [gwSviIpAddr] : []));
  const newPolicy = {
    comment: 'Games',
    applist: ['Blockfall'],
    range: pick([newRange(network), ...otherAddresses.map(rangeAround)]),
    times: timeGroups().at(-1) ?? '',
  };
  const description = `block games for ${newPolicy.range}`;
  return { description, about: [], isRuling: true, save: () => savePolicy(network, fromNimbo, newPolicy) };
});

/** Lets only listed clients join a Wi-Fi, or everybody again. */
const toolListed = tool('staBwList', async ({ network, fromNimbo }, pick) => {
  const ssid = pick(await readWifi(network, fromNimbo));
  if (!ssid) return undefined;
  const { ssidName, wlanId } = ssid;
  const { tempList } = fromNimbo ? await atCloud(network, getGroupTemplatesInfo) : {};
  const where = { network, fromNimbo, wlanId, templateId: Number(tempList?.[0]?.id) || 0 };
  const before = filterFor(await getAllWirelessStaFilter(network, fromNimbo), wlanId);
  const macList = before.macList.length ? [] : [entryOf('3a60.0c00.0abc', 'Till')];
  const save = async () =>
    ensureSuccess(saveFilter(where, before, { type: macList.length ? 'allow' : 'deny', macList }));
  const description = `${ssidName}: for ${macList.length ? 'one client alone' : 'everybody'}`;
  return { description, about: [ssidName], isThorough: true, save };
});

/** Switches "Prefer 5 GHz" on or off. */
const toolSteering = tool('fiveGfirst', async ({ network }) => {
  if ((await getPriority5Genable(network)).code) return undefined;
  const about = (await readWifi(network, true)).map(({ ssidName }) => ssidName);
  const isOn = (await getPriority5GStatus(network)).code === 0;
  const save = () => editPriority5GStatus(network, !isOn);
  return { description: isOn ? 'off' : 'on', about, isThorough: true, save };
});

/** Switches a switch's loop protection on or off. */
const toolLoops = tool('loopState', async (target, pick) => {
  const allDevices = await Promise.all((await findLoopSwitches(target)).map((device) => readSwitch(target, device)));
  const loopSwitch = pick(allDevices.filter(isEligible));
  if (!loopSwitch) return undefined;
  const save = async () => {
    const { errorMsg } = await setLoop(target, loopSwitch, !loopSwitch.enable);
    if (errorMsg) throw new Error(errorMsg);
  };
  const name = `${loopSwitch.device.aliasName}`;
  return { description: `${name}: ${loopSwitch.enable ? 'off' : 'on'}`, about: [name], save };
});

/** Switches a switch's DHCP snooping on or off. */
const toolSnooping = tool('dhcp_snooping', async (target, pick) => {
  const foundDevice = pick(await findSnoopSwitches(target));
  const device = foundDevice && (await readSnoopSwitch(target, foundDevice));
  if (!device?.state) return undefined;
  const isOn = device.state.enable;
  const openedForm = isOn ? device : await withPorts(target, device);
  const name = `${foundDevice.aliasName}`;
  const save = () => writeSnooping(target, openedForm, !isOn, wantedPortsOf(openedForm, target.fromNimbo));
  return { description: `${name}: ${isOn ? 'off' : 'on'}`, about: [name], save };
});

const toolName = tool('projectName', async ({ network }, pick) => {
  const name = pick(['Main Street', 'Corner House'].filter((newName) => newName !== network.networkName));
  return { description: `called ${name}`, about: [], save: () => setNetworkName(network, name, true, true) };
});

export const allTools: Changes = {
  'tools.wifi': toolWifi,
  'tools.deleteWifi': toolDeleteWifi,
  'tools.listed': toolListed,
  'tools.lan': toolLan,
  'tools.bandwidth': toolBandwidth,
  'tools.lines': toolLines,
  'tools.country': toolCountry,
  'tools.apps': toolApps,
  'tools.steering': toolSteering,
  'tools.loops': toolLoops,
  'tools.snooping': toolSnooping,
  'tools.name': toolName,
};
