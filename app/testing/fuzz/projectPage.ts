/*
 * Builds the changes that a user can make on a project's page and on its VLAN map. A change reads
 * the plan, picks a business and new values, and returns undefined if the form's checks refuse
 * them, or else an action whose `save` writes. Changes with an open form hand a function to
 * `inForm`, and keep one `draft` outside it, from which `hasSent` tells a later attempt whether
 * anything has gone out. Fields such as `about`, `moves`, `renamed` and `takesPorts` declare what
 * may differ afterwards, and the rules report other differences as faults.
 */
import { changePurpose } from '#/features/netDetail/networkPage/changePurpose';
import { endTelevision } from '#/features/sceneApps/access/iptv/endTelevision';
import { limitQuestionFor } from '#/features/sceneConfig';
import { newBusiness } from '#/features/smartScene/area/openBusiness';
import { inUse, type Plan, readPlan, whyFull } from '#/features/smartScene/area/readPlan';
import { type Draft, faultOf, hasSent, removeWifi, saveWifi } from '#/features/smartScene/area/saveWifi';
import { visitorWifi } from '#/features/smartScene/area/visitorWifi';
import { readMemberPorts } from '#/features/smartScene/editors/readPorts';
import { readTvPorts, saveTv } from '#/features/smartScene/editors/saveTv';
import {
  faultOfWired,
  neighboursOf,
  removeWired,
  saveWired,
  type Draft as WiredDraft,
} from '#/features/smartScene/editors/saveWired';
import { withUnlisted } from '#/features/smartScene/editors/unlisted';
import { businessesInVlan, deleteVlanBusinesses, savePool } from '#/features/smartScene/topology/changeBusiness';
import { checkItemParams } from '#/model/scene/config/checkItems';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import { GUEST_WLAN_ID, withOwnRange } from '#/model/scene/config/initNewItem';
import { IPTV_MARK } from '#/model/scene/config/SceneChange';
import { FREE_PORT } from '#/model/scene/config/SceneSwitch';
import { defaultWirelessStartId, IPTV_NAME, udfineItemStartId } from '#/model/scene/config/sceneDefaults';
import { getSmartSceneIptvInfo } from '#/model/scene/smart/getSmartSceneIptvInfo';
import { getVlanBusinessList } from '#/model/scene/smart/getVlanBusinessList';
import { transSceneIpConfig } from '#/model/scene/smart/vlanRecords';
import { whyNoMoreSsids } from '#/model/settings/ssidNumbers';
import { type Change, type Changes, type Context, inForm, type UserAction } from './Change';
import {
  CABLES,
  GUARANTEED_RATES,
  type Item,
  limited,
  listOf,
  mbps,
  PASSWORDS,
  pickFreePort,
  RATES,
  TAKEN_ADDRESSES,
  unused,
  VLANS,
  WIFIS,
} from './choices';
import { asCables } from './networkState';

// The project's page: one business at a time.

const sameVlan = (plan: Plan, vlan: string) => plan.vlans.some((vlanRecord) => `${vlanRecord.vlanId}` === vlan);

/** Enters another VLAN. If it has addresses, the form offers them, and the user takes them or keeps his own. */
const inVlan = (plan: Plan, shownBusiness: Item, item: Item, vlan: string, takesThem: boolean): Item => {
  // The default VLAN and the one that the form opened with are left out, so neither can offer its
  // addresses as those of another VLAN.
  const otherVlanRecords = plan.vlans.filter(
    ({ vlanId }) => !isDefaultVlan(Number(vlanId)) && `${vlanId}` !== shownBusiness.vlan,
  );
  const { dhcpPosition = 'GW', ...ipRange } = transSceneIpConfig(otherVlanRecords, { vlan, ipRange: item.ipRange });
  // Without an `ipaddr` there is nothing to take over. Then, or if the user declines, only the
  // number changes and the item keeps its `ipRange` and `dhcpPosition`.
  return ipRange.ipaddr && takesThem ? { ...item, vlan, ipRange, dhcpPosition } : { ...item, vlan };
};

/** Picks another VLAN in the form. Returns the changed network, and the VLANs whose addresses the user changes. */
const moveToVlan = ({ pick }: Context, plan: Plan, shownBusiness: Item, item: Item, isGuests = false) => {
  const usedVlans = inUse([...plan.wirelessList, ...plan.lineNetList]).map(({ vlan }) => vlan);
  // VLAN 1 is filtered out of the used ones and added on its own, so that `isGuests` can withhold
  // it. Wired networks pass `true` here for the same purpose.
  const vlan = pick([...VLANS, ...usedVlans.filter((otherVlan) => otherVlan !== '1'), ...(isGuests ? [] : ['1'])]);
  // Picking the present VLAN is no change. The undefined description tells the callers so.
  if (vlan === item.vlan) return { item, moves: [], description: undefined };
  const takesThem = pick([true, true, false]);
  // The ending appears only for a VLAN that the plan already has: if 20 is among its records, the
  // text is 'VLAN 20 with its addresses', otherwise just 'VLAN 20'.
  const description = `VLAN ${vlan}${sameVlan(plan, vlan) && vlan !== '1' ? (takesThem ? ' with its addresses' : ', keeping his own addresses') : ''}`;
  // If the user keeps his own addresses, they replace those of the VLAN he enters, and whoever is
  // in it already moves along. `moves` names that VLAN, or else the rules would report its new
  // range.
  return {
    item: inVlan(plan, shownBusiness, item, vlan, takesThem),
    moves: takesThem ? [] : [Number(vlan)],
    description,
  };
};

/**
 * `initState` holds the values that the form opened with, and `draft` is the record shared by all
 * attempts in it. `saveInPlan` separates the two, because `saveWifi` takes the draft as an
 * argument of its own.
 */
type WifiForm = { isEdit: boolean; initState: Item; canSetVlan1: boolean; draft: Draft };

/** Decides whether the user restores the old values after a failure. */
const wantsOldAgain = ({ pick }: Context, draft: Parameters<typeof hasSent>[0]) =>
  hasSent(draft) && pick([true, false]);

/**
 * The last step of each Wi-Fi change: it checks the item and completes the action with `isForAll`
 * and `save`. The callers supply the description and what the action may affect.
 */
const saveInPlan = async (
  { network }: Context,
  plan: Plan,
  { draft, ...form }: WifiForm,
  item: Item,
  action: Omit<UserAction, 'save'>,
) => {
  // Wi-Fis and wired networks are checked together, because both kinds can use the same VLANs.
  const allItemList = inUse([...plan.wirelessList, ...plan.lineNetList]);
  const rules = { wanVlanList: plan.wanVlanList, canSetVlan1: form.canSetVlan1 };
  // A fault ends the attempt before anything is written.
  if (faultOf(item, plan.vlans, allItemList, rules)) return undefined;
  // The item is judged as if it were open. Only an edited Wi-Fi has former values to compare with,
  // so a new one passes undefined.
  const isForAll = !!limitQuestionFor({ ...item, isOpen: true }, form.isEdit ? form.initState : undefined, allItemList);
  return { ...action, isForAll, save: () => saveWifi({ network, ...form, allItemList }, item, rules, draft) };
};

/**
 * Adds a Wi-Fi on the project's page, perhaps in another VLAN than the proposed one, or with a guaranteed bandwidth.
 */
const addWifi: Change = async (context) => {
  const { network, pick } = context;
  const plan = await readPlan(network);
  const ssidName = unused(
    WIFIS,
    plan.wirelessList.map(({ wireCfg }) => wireCfg.ssidName),
  );
  if (!ssidName || !plan.canAdd || whyFull(network, plan, 'wireless')) return undefined;
  const initState = newBusiness(network, plan, 'wireless');
  // `workName` and `ssidName` get the same name, as they do in a later renaming.
  const namedBusiness = { ...initState, workName: ssidName, wireCfg: { ...initState.wireCfg, ssidName } };
  const draft = {};
  // `newBusiness` decides which Wi-Fi is proposed, and its `wlanId` tells whether it is the
  // guests'. That one may not enter VLAN 1, and is offered `RATES[0]` instead of the guaranteed
  // rates.
  const isGuests = initState.wireCfg.wlanId === GUEST_WLAN_ID;
  return inForm(async () => {
    const { item, moves, description } = pick([false, true])
      ? moveToVlan(context, plan, initState, namedBusiness, isGuests)
      : { item: namedBusiness, moves: [], description: undefined };
    // Two of the three choices set no limit. The action then has no `limits` at all, so it
    // expresses no wish about speed.
    const rates = pick([undefined, undefined, isGuests ? RATES[0] : GUARANTEED_RATES]);
    const action = {
      description: `add the Wi-Fi ${ssidName}, ${listOf([description ?? `VLAN ${item.vlan}`, rates && mbps(rates)])}`,
      about: [ssidName],
      moves,
      ...(rates && { limits: { [ssidName]: rates } }),
    };
    // The limit goes onto the item as it is after the move, so that both changes are saved
    // together.
    const nextBusiness = rates ? limited(item, rates) : item;
    return saveInPlan(context, plan, { isEdit: false, initState, canSetVlan1: !isGuests, draft }, nextBusiness, action);
  });
};

/**
 * Changes a Wi-Fi in its open form: name, password, VLAN or bandwidth. After a failure the user may want the old values
 * back.
 */
const editWifiIn = async (context: Context, plan: Plan, initState: Item, draft: Draft) => {
  const { pick } = context;
  const isGuests = Number(initState.wireCfg.wlanId) === GUEST_WLAN_ID;
  const { ssidName } = initState.wireCfg;
  const form = { isEdit: true, initState, canSetVlan1: !isGuests, draft };
  // Once something has been sent, the user may want to go back. The whole `initState` is then
  // saved again, `about` is empty because nothing should differ in the end, and `isBack` has the
  // rules compare the full state.
  if (wantsOldAgain(context, draft)) {
    return saveInPlan(context, plan, form, initState, {
      description: `${ssidName} as it was`,
      about: [],
      isBack: true,
    });
  }
  // Undefined leaves the password as it is.
  const ssidPassword = pick([...PASSWORDS, undefined]);
  // Two of the three choices keep the name. A renamed 'Lobby' becomes 'Lobby-2', and if it is
  // renamed again later, 'Lobby-2-2'.
  const name = pick([ssidName, ssidName, `${ssidName}-2`]);
  const wireCfg = { ...initState.wireCfg, ssidName: name, ...(ssidPassword && { ssidPassword }) };
  // `workName` changes only along with the Wi-Fi's name. One that differed before is left alone by
  // other edits.
  const namedBusiness = { ...initState, wireCfg, ...(name !== ssidName && { workName: name }) };
  const movedBusiness = pick([false, true]) ? moveToVlan(context, plan, initState, namedBusiness, isGuests) : undefined;
  const rates = pick([undefined, ...(isGuests ? RATES : [GUARANTEED_RATES])]);
  // The move starts from `namedBusiness`, so a new name or password is kept in the moved item,
  // too.
  const item = movedBusiness?.item ?? namedBusiness;
  // Both names are in `about`, since the rules look up the old one in the state before and find
  // the new one afterwards. `limits` goes by the new name, because `vlanOf` searches the current
  // state for it.
  const action = {
    description: `${ssidName}: ${listOf([
      name !== ssidName && `now called ${name}`,
      ssidPassword && 'another password',
      movedBusiness?.description,
      rates && mbps(rates),
    ])}`,
    about: [ssidName, name],
    moves: movedBusiness?.moves,
    ...(name !== ssidName && { renamed: { [ssidName]: name } }),
    ...(rates && { limits: { [name]: rates } }),
  };
  const nextBusiness = rates ? limited(item, rates) : item;
  // Saving unchanged values is pointless in a fresh form, but not after a failed attempt, when the
  // devices may differ from what the form shows. Comparing as JSON works because the spreads keep
  // the order of the fields.
  if (JSON.stringify(nextBusiness) === JSON.stringify(initState) && !hasSent(draft)) return undefined;
  return saveInPlan(context, plan, form, nextBusiness, action);
};

const editWifi: Change = async (context) => {
  const plan = await readPlan(context.network);
  const shownBusiness = context.pick(inUse(plan.wirelessList));
  if (!shownBusiness) return undefined;
  // The draft is created outside the function given to `inForm`. Created inside, it would be empty
  // at each attempt, and the user could never ask for the old values back.
  const draft = {};
  return inForm(() => editWifiIn(context, plan, withOwnRange(shownBusiness, plan), draft));
};

const deleteWifi: Change = async (context) => {
  const { network, pick } = context;
  const plan = await readPlan(network);
  // Only Wi-Fis with a `keyId` above the default ones' are offered for deletion.
  const initState = pick(inUse(plan.wirelessList).filter(({ keyId }) => keyId > defaultWirelessStartId));
  if (!initState) return undefined;
  const { ssidName } = initState.wireCfg;
  const draft = {};
  const save = () => removeWifi({ network, initState }, draft);
  // What the user can do instead of deleting once more: go on in the form of the same Wi-Fi, with
  // the draft that the deletion has used. `isRemade` tells the rules not to compare the Wi-Fi's
  // other settings, as a Wi-Fi that was deleted and made again needn't have them.
  const otherwise = async (): Promise<UserAction | undefined> => {
    const action = await editWifiIn(context, plan, withOwnRange(initState, plan), draft);
    return action && { ...action, isRemade: true };
  };
  return { description: `delete the Wi-Fi ${ssidName}`, about: [ssidName], save, otherwise };
};

/** Switches the guests' Wi-Fi on, or gives it another limit. */
const changeGuestWifi: Change = async (context) => {
  const { network, pick } = context;
  const [form, plan] = [await visitorWifi(network), await readPlan(network)];
  if (!form) return undefined;
  const { isEdit, initState } = form;
  // The number of Wi-Fis matters only if one is added, not if the guests already have theirs.
  if (!isEdit && whyNoMoreSsids(network, inUse(plan.wirelessList).length)) return undefined;
  const ssidName = isEdit ? initState.wireCfg.ssidName : 'Visitors';
  const namedBusiness = { ...initState, workName: ssidName, wireCfg: { ...initState.wireCfg, ssidName } };
  const draft = {};
  return inForm(async () => {
    // Undefined is a choice of its own here: it removes the limit. The name stays in `limits` with
    // the value undefined, whereas `addWifi` leaves the field out.
    const rates = pick([RATES[0], RATES[1], undefined]);
    const item = limited(namedBusiness, rates);
    if (isEdit && JSON.stringify(item) === JSON.stringify(initState) && !hasSent(draft)) return undefined;
    const description = `guests ${ssidName}: ${rates ? `limit ${mbps(rates)}` : 'no limit'}`;
    const action = { description, about: [ssidName], limits: { [ssidName]: rates } };
    return saveInPlan(context, plan, { isEdit, initState, canSetVlan1: false, draft }, item, action);
  });
};

/** Returns the Wi-Fis and wired networks, also those that only the list of VLANs has. */
const allBusinessesOf = (plan: Plan) => withUnlisted(plan.vlans, inUse([...plan.wirelessList, ...plan.lineNetList]));

/** Adds a wired network at a free port. */
const addWiredNetwork: Change = async (context) => {
  const { network } = context;
  const plan = await readPlan(network);
  const allBusinesses = allBusinessesOf(plan);
  // Names of networks that only the list of VLANs has count as taken, too.
  const workName = unused(
    CABLES,
    allBusinesses.map((business) => business.workName),
  );
  if (!workName || !plan.canAdd || whyFull(network, plan, 'lineNet')) return undefined;
  const initState = newBusiness(network, plan, 'lineNet');
  // The ports are read once, before the form opens. This reading is the `before` of every attempt.
  const situation = await readMemberPorts(network, allBusinesses);
  const draft = {};
  return inForm(async () => {
    // Each attempt picks its port anew, so the user may try another one after a failure.
    const place = pickFreePort(context, situation, initState.keyId, allBusinesses);
    // The first attempt keeps the proposed VLAN. Another one can be picked only after something
    // has been sent.
    const vlan = hasSent(draft) ? context.pick([...VLANS, initState.vlan]) : initState.vlan;
    // The network takes over the addresses of a VLAN that has some. It never brings its own into
    // one, so the action needs no `moves`.
    const item = { ...inVlan(plan, initState, initState, vlan, true), workName, isOpen: true };
    if (!place || faultOfWired(item, plan.vlans, allBusinesses, undefined, plan.wanVlanList)) return undefined;
    const ports = { before: situation, after: place.take() };
    return {
      description: `add the wired network ${workName}, VLAN ${item.vlan}, at ${place.name}`,
      about: [asCables(workName)],
      takesPorts: true,
      save: () =>
        saveWired(
          { network, isEdit: false, initState, allItemList: allBusinesses },
          item,
          ports,
          plan.wanVlanList,
          draft,
        ),
    };
  });
};

/**
 * What stays the same while the form is open. `editCables` starts with an empty draft,
 * `deleteCables` with the one that its deletion has used.
 */
type CablesForm = {
  plan: Plan;
  situation: Awaited<ReturnType<typeof readMemberPorts>>;
  initState: Item;
  draft: WiredDraft;
};

/** Moves a wired network to another VLAN in its open form, or gives it one more port. */
const editWiredNetwork = async (
  context: Context,
  { plan, situation, initState, draft }: CablesForm,
): Promise<UserAction | undefined> => {
  const { network, pick } = context;
  const allBusinesses = allBusinessesOf(plan);
  const isBack = wantsOldAgain(context, draft);
  // An attempt does one thing only: it restores the old values, moves the network, or adds a port.
  const isMoved = !isBack && pick([true, false]);
  const movedNetwork = isMoved
    ? moveToVlan(context, plan, initState, initState, true)
    : { item: initState, moves: [], description: undefined };
  const place = isMoved || isBack ? undefined : pickFreePort(context, situation, initState.keyId, allBusinesses);
  const item = movedNetwork.item;
  const currentBusiness = allBusinesses.find(({ key }) => key === item.key);
  // Picking the present VLAN gives no description. If there is no new port and nothing to restore
  // either, the attempt has nothing to save.
  if (
    !(movedNetwork.description || place || isBack) ||
    faultOfWired(item, plan.vlans, allBusinesses, currentBusiness, plan.wanVlanList)
  ) {
    return undefined;
  }
  // Without a new port, `after` equals `before`, and the ports stay as they are.
  const ports = { before: situation, after: place?.take() ?? situation };
  // `takesPorts` lets the rules accept that another network loses a port, provided that the port
  // isn't free afterwards.
  return {
    description: `${item.workName}: ${isBack ? 'as it was' : listOf([movedNetwork.description, place && `also ${place.name}`])}`,
    about: isBack ? [] : [asCables(item.workName)],
    ...(isBack && { isBack }),
    takesPorts: true,
    moves: movedNetwork.moves,
    save: () =>
      saveWired({ network, isEdit: true, initState, allItemList: allBusinesses }, item, ports, plan.wanVlanList, draft),
  };
};

const editCables: Change = async (context) => {
  const plan = await readPlan(context.network);
  const initState = context.pick(inUse(plan.lineNetList));
  if (!initState) return undefined;
  const situation = await readMemberPorts(context.network, allBusinessesOf(plan));
  const draft = {};
  return inForm(() => editWiredNetwork(context, { plan, situation, initState, draft }));
};

const deleteCables: Change = async (context) => {
  const { network, pick } = context;
  const plan = await readPlan(network);
  // Here the first id of the user's own networks counts as deletable, hence `>=`, while
  // `deleteWifi` compares with `>`.
  const initState = pick(inUse(plan.lineNetList).filter(({ keyId }) => keyId >= udfineItemStartId));
  // The page names the networks that have to leave its VLAN first.
  if (!initState || neighboursOf(initState, allBusinessesOf(plan)).length) return undefined;
  const situation = await readMemberPorts(network, allBusinessesOf(plan));
  const draft = {};
  return {
    description: `delete the wired network ${initState.workName}`,
    about: [asCables(initState.workName)],
    save: () => removeWired({ network, initState }, draft),
    // After a failed deletion the user goes on in the network's form. It gets the ports as they
    // were before the deletion, and the same draft, so he can ask for the old state.
    otherwise: () => inForm(() => editWiredNetwork(context, { plan, situation, initState, draft })),
  };
};

/**
 * Returns the name by which the rules know a business. Wi-Fis go by their `ssidName`, and wired
 * networks by `asCables`, as in `vlanOf`. A name formed in another way in `about` would match
 * nothing.
 */
const nameIn = ({ workType, workName, wireCfg }: Item) =>
  workType === 'wireless' ? wireCfg.ssidName : asCables(workName);

/** Picks a VLAN on the map of the network's devices. */
const pickOnMap = async ({ network, pick }: Context) => {
  // The default VLAN is left out, so none of the changes on the map can touch it. The callers have
  // to expect that no VLAN is picked.
  const { businessList } = await getVlanBusinessList(network);
  return pick(businessList.map(({ vlanId }) => Number(vlanId)).filter((vlan) => !isDefaultVlan(vlan)));
};

/** Deletes a VLAN on the map, with the Wi-Fis and wired networks in it. The main Wi-Fi's VLAN can't be deleted. */
const deleteVlan: Change = async (context) => {
  const { network } = context;
  const [plan, vlan] = [await readPlan(network), await pickOnMap(context)];
  if (!vlan) return undefined;
  // The list may be empty: a VLAN that nobody uses can be deleted as well.
  const ownBusinesses = businessesInVlan(plan, vlan);
  // The page says that the main Wi-Fi has to move first.
  if (ownBusinesses.some(({ wireCfg, workType }) => workType === 'wireless' && Number(wireCfg.wlanId) === 1))
    return undefined;
  const draft = {};
  return {
    description: `delete VLAN ${vlan}`,
    about: ownBusinesses.map(nameIn),
    moves: [vlan],
    save: () => deleteVlanBusinesses(network, vlan, ownBusinesses, draft),
  };
};

/** Gives a VLAN other addresses. Some of them are taken already. */
const changeAddresses: Change = async (context) => {
  const { network, pick } = context;
  const [plan, vlan] = [await readPlan(network), await pickOnMap(context)];
  // The 0 only stands in if no VLAN was picked. The next line leaves in that case.
  const [shownBusiness] = businessesInVlan(plan, vlan ?? 0);
  if (!vlan || !shownBusiness) return undefined;
  // VLAN 20 gets 192.168.120 and VLAN 250 gets 192.168.150, so the third part stays between 100
  // and 199.
  const subnet = `192.168.${100 + (vlan % 100)}`;
  const draft = {};
  return inForm(async () => {
    const ipaddr = wantsOldAgain(context, draft)
      ? shownBusiness.ipRange.ipaddr
      : pick([`${subnet}.2`, `${subnet}.10`, ...TAKEN_ADDRESSES.map((ip) => ip.replace(/1$/, '2'))]);
    // This is also true if the picked address happens to be the present one. The action then
    // counts as going back, and must change nothing.
    const isOld = ipaddr === shownBusiness.ipRange.ipaddr;
    // A new beginning comes with 100 addresses, so the description speaks of 'the next 99'. The
    // old beginning keeps its old number.
    const ipRange = isOld ? shownBusiness.ipRange : { ...shownBusiness.ipRange, ipaddr, ipNum: '100' };
    return {
      description: `VLAN ${vlan} gets ${ipaddr} and the next ${Number(ipRange.ipNum) - 1} addresses`,
      about: isOld ? [] : [nameIn(shownBusiness)],
      ...(isOld && { isBack: true }),
      moves: isOld ? [] : [vlan],
      isDoubtful: true,
      save: () => savePool(network, shownBusiness, { ipRange }, draft),
    };
  });
};

const resize: Change = async (context) => {
  const { network, pick } = context;
  const [plan, vlan] = [await readPlan(network), await pickOnMap(context)];
  const [shownBusiness] = businessesInVlan(plan, vlan ?? 0);
  // The present size is left out, so that the change is a real one. The `?.` is needed because the
  // check for a missing business comes only afterwards.
  const ipNum = pick(['80', '120'].filter((one) => one !== shownBusiness?.ipRange.ipNum));
  if (!vlan || !shownBusiness) return undefined;
  const draft = {};
  return {
    description: `VLAN ${vlan} gets ${ipNum} addresses`,
    about: [nameIn(shownBusiness)],
    resizes: [vlan],
    // Only the number changes. The first address has to stay, and a rule on `resizes` checks that.
    save: () => savePool(network, shownBusiness, { ipRange: { ...shownBusiness.ipRange, ipNum } }, draft),
  };
};

/** Ends television, or switches it on at a free port of the gateway and an access point. */
const changeTelevision: Change = async ({ sim, network, pick }) => {
  const initialData = await getSmartSceneIptvInfo(network);
  const about = [asCables(IPTV_NAME)];
  // If television is on and isn't ended here, the code below moves it to another free port.
  if (initialData.isOpen && pick([true, false])) {
    return { description: 'end television', about, save: () => endTelevision(network) };
  }
  const before = await readTvPorts(network, initialData);
  // The position in the list is the number of the LAN port. A port is free if it has the free mark
  // and no device is linked at the same position: with ports 0 and 2 marked free and a device at
  // 2, only 0 remains.
  const freePorts = before.vuPortSelected.flatMap((mark, index) =>
    mark === FREE_PORT && !before.vuLinkTlDevPorts[index] ? [index] : [],
  );
  const port = pick(freePorts);
  const accessPoint = sim.world.devices.find(
    (device) => device.networkId === network.lnid && device.productType === 'KIV',
  );
  // The check is for undefined, because port 0 is a valid choice and would fail a test for truth.
  if (port === undefined || !accessPoint) return undefined;
  // Television has one port, so the former one is freed at the same time. If it was at 1 and 3 is
  // picked, 1 becomes free and 3 gets the mark.
  const vuPortSelected = before.vuPortSelected.map((mark, index) =>
    index === port ? IPTV_MARK : mark === IPTV_MARK ? FREE_PORT : mark,
  );
  const item = { ...initialData, isOpen: true, kivSelected: [accessPoint.serialNumber] };
  const { wirelessList, lineNetList } = await readPlan(network);
  // The form's own check runs against all businesses in use. If it fails, no action is offered.
  if (!checkItemParams(item, inUse([...wirelessList, ...lineNetList])).success) return undefined;
  const draft = {};
  const save = () => saveTv({ network, initialData }, item, { before, after: { ...before, vuPortSelected } }, draft);
  return { description: `television at LAN${port}`, about, save };
};

const purpose: Change = async ({ network, pick }) => {
  // The present type can be picked, too. The rules expect the picked one afterwards in either
  // case.
  const sceneType = pick(['HOTEL', 'SMB', 'VILLA']);
  return {
    description: `it is ${sceneType} now`,
    about: [],
    purpose: sceneType,
    save: () => changePurpose(network, sceneType),
  };
};

/**
 * The changes under `map.` start from a VLAN that `pickOnMap` returns, not from a business that
 * the user opens.
 */
export const projectPage: Changes = {
  'page.addWifi': addWifi,
  'page.wifi': editWifi,
  'page.deleteWifi': deleteWifi,
  'page.guests': changeGuestWifi,
  'page.addCables': addWiredNetwork,
  'page.cables': editCables,
  'page.deleteCables': deleteCables,
  'page.television': changeTelevision,
  'page.purpose': purpose,
  'map.delete': deleteVlan,
  'map.addresses': changeAddresses,
  'map.resize': resize,
};
