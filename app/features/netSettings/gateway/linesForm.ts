import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { ConfigEdits } from '#/model/settings/deviceConfig';
import { bandsOf, weightsFor } from '#/model/wan/lineEntries';
import type { WanConfig } from '#/model/wan/WanConfig';
import type { LineBalancing, LineName, ProviderRoutes } from '#/services/device/lineBalancing';
import type { WanLanConfig } from '#/services/device/wanLan';
import { configOf, isSameConfig, lineName, withConfig } from './lines';

const AUTO_PROVIDER = '自动';
/** Gateways store these names, whatever the language. */
const providers = ['电信', '联通', '移动', '教育网', AUTO_PROVIDER];

/** Returns the providers to choose from. A gateway that uses other names knows no more than `currentNames`. */
export const providerChoices = (currentNames: string[]): string[] =>
  currentNames.every((name) => providers.includes(name)) ? providers : [...new Set(currentNames)];

const providersIn = ({ isp_list, wan, wan1 }: ProviderRoutes) =>
  (isp_list?.map(({ isp }) => isp) ?? [wan, wan1]).filter((name) => !!name) as string[];

/** How several lines share the traffic; the lists have one entry for each line. */
export type Sharing = {
  /** Whether all lines take part. */
  isOn: boolean;
  mode: 'weight' | 'master';
  policy: 'session' | 'sip';
  weights: string[];
  /** In the mode "master" the others wait until these fail. */
  isMain: boolean[];
  /** Traffic to a provider's addresses uses that provider's line. */
  byProvider: boolean;
  providers: string[];
};

export type LinesForm = { count: number; lines: WanConfig[]; sharing: Sharing };

export const MAX_LINES = 4;

/** Returns a list with what `make` returns for each of `count` lines. */
const forLines = <T>(count: number, make: (index: number) => T) =>
  Array.from({ length: count }, (_, index) => make(index));

const ifnameOf = (index: number) => lineName(index).toLowerCase() as LineName;

const freshSharing = (count: number): Sharing => ({
  isOn: true,
  mode: 'weight',
  policy: 'session',
  weights: forLines(count, () => '1'),
  isMain: forLines(count, (index) => index === 0),
  byProvider: false,
  providers: forLines(count, () => AUTO_PROVIDER),
});

/**
 * Returns how a gateway's Internet lines share the traffic, from its documents: `balancing` has the weight of each
 * line (`w`) and whether it is a main line (`m`), `routes` the provider. Older gateways have no lists there, but a
 * field for each line.
 */
const sharingOf = (count: number, balancing: LineBalancing, routes: ProviderRoutes): Sharing => {
  const { mode, policy, enable, weight_list, master_list = [], intf_cnt = count } = balancing;
  const isMaster = mode === 'master';
  const masterEntryOf = (index: number) => master_list.find(({ ifname }) => ifname === ifnameOf(index));
  const weightOf = (index: number) => {
    if (isMaster) return `${masterEntryOf(index)?.w ?? 1}`;
    const ifname = ifnameOf(index);
    return `${weight_list?.find((line) => line.ifname === ifname)?.w ?? balancing[ifname] ?? 1}`;
  };
  const isMainLine = (index: number) => {
    const role = isMaster ? masterEntryOf(index)?.m : undefined;
    return role === undefined ? index === 0 : `${role}` === '1';
  };
  const providerOf = (index: number) => routes.isp_list?.[index]?.isp ?? routes[ifnameOf(index)] ?? AUTO_PROVIDER;
  return {
    isOn: enable !== '0' && Number(intf_cnt) === count,
    mode: isMaster ? 'master' : 'weight',
    policy: policy === 'sip' ? 'sip' : 'session',
    weights: forLines(count, weightOf),
    isMain: forLines(count, isMainLine),
    byProvider: routes.enable !== '0',
    providers: forLines(count, (index) => `${providerOf(index)}`),
  };
};

export const countOf = ({ wan = [], wanNum }: WanLanConfig) => Math.max(1, Number(wanNum) || wan.length);

export const linesFormOf = (
  ports: WanLanConfig,
  balancing: LineBalancing = {},
  routes: ProviderRoutes = {},
): LinesForm => {
  const count = countOf(ports);
  if (!ports.wan?.length) throw new Error(I18n.t('sceneConfig.notCommandReturned'));
  return {
    count,
    lines: forLines(Math.max(MAX_LINES, count), (index) => configOf(ports.wan?.[index], index)),
    sharing: count > 1 ? sharingOf(count, balancing, routes) : freshSharing(count),
  };
};

/** Changes the number of lines. Unused ones lose their VLAN, and the sharing goes back to its defaults. */
export const withCount = ({ lines }: LinesForm, count: number): LinesForm => ({
  count,
  lines: lines.map((line, index): WanConfig => (index < count ? line : { ...line, vlanTagging: false, vlanId: '' })),
  sharing: freshSharing(count),
});

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

const isWeight = (text: string) => /^[1-9]\d*$/.test(text) && Number(text) <= 10000;

export const sharingFault = ({ count, sharing }: LinesForm, before?: LinesForm): string | undefined => {
  if (count < 2 || isSame(sharing, before?.sharing)) return undefined;
  const { mode, isMain, weights } = sharing;
  const wrongIndex = weights.findIndex((weight) => !isWeight(weight));
  if (wrongIndex >= 0) return I18n.t('createNet.weightInputErrorTip', { wan: lineName(wrongIndex) });
  const hasMainAndBackup = isMain.includes(true) && isMain.includes(false);
  return mode === 'master' && !hasMainAndBackup ? I18n.t('createNet.reserveOneIntfTip') : undefined;
};

const hasSameBalancing = (a: Sharing, b: Sharing) => {
  const fieldsOf = ({ isOn, mode, policy, weights, isMain }: Sharing) =>
    mode === 'master' ? [isOn, mode, policy, weights, isMain] : [isOn, mode, policy, weights];
  return isSame(fieldsOf(a), fieldsOf(b));
};

const hasSameProviders = (a: Sharing, b: Sharing) => a.byProvider === b.byProvider && isSame(a.providers, b.providers);

export const isSameForm = (a: LinesForm, b: LinesForm) =>
  a.count === b.count &&
  a.lines.every((line, index) => index >= a.count || isSameConfig(line, b.lines[index] ?? {})) &&
  isSame(a.sharing, b.sharing);

/** Keeps a setting as the gateway has it now, unless the user has changed it. */
const unlessChanged = <T>(before: T, after: T, current: T) => (after === before ? current : after);

/** Does the same for each line's entry in a list. */
const eachUnlessChanged = <T>(before: T[], after: T[], current: T[]) =>
  current.map((entry, index) => {
    const nextEntry = after[index];
    return nextEntry === undefined || nextEntry === before[index] ? entry : nextEntry;
  });

/** Applies what the user has changed to the sharing as it is now. A new number of lines has a sharing of its own. */
const sharingAfter = (current: Sharing, before: LinesForm, after: LinesForm): Sharing => {
  if (after.count !== before.count) return after.sharing;
  const [old, next] = [before.sharing, after.sharing];
  return {
    isOn: unlessChanged(old.isOn, next.isOn, current.isOn),
    mode: unlessChanged(old.mode, next.mode, current.mode),
    policy: unlessChanged(old.policy, next.policy, current.policy),
    byProvider: unlessChanged(old.byProvider, next.byProvider, current.byProvider),
    weights: eachUnlessChanged(old.weights, next.weights, current.weights),
    isMain: eachUnlessChanged(old.isMain, next.isMain, current.isMain),
    providers: eachUnlessChanged(old.providers, next.providers, current.providers),
  };
};

/** Changes the lines in the gateway's document. `count`: how many it has afterwards. */
const editLines = (ports: WanLanConfig, count: number, before: LinesForm, after: LinesForm, mayTag: boolean) => {
  const lineAfter = (index: number) => {
    const currentLine = ports.wan?.[index];
    const nextLine = after.lines[index] ?? {};
    // A line that isn't there is written whole.
    if (!currentLine) return withConfig({ proto: 'dhcp' }, nextLine, {}, mayTag);
    return withConfig(currentLine, nextLine, before.lines[index] ?? {}, mayTag);
  };
  // A gateway may remember lines that are not in use.
  const unusedLines = after.count === before.count ? (ports.wan ?? []).slice(count) : [];
  ports.wan = [...forLines(count, lineAfter), ...unusedLines];
  if (Number(ports.wanNum) !== count) ports.wanNum = `${count}`;
};

/** Changes how the lines share the load in the gateway's document. */
const editBalancing = (balancing: LineBalancing, { isOn, mode, policy, weights, isMain }: Sharing) => {
  balancing.mode = mode;
  balancing.policy = policy;
  balancing.intf_cnt = weights.length;
  if (isOn) balancing.enable = '1';
  if (mode === 'weight') {
    Object.assign(balancing, weightsFor(balancing, weights));
    return;
  }
  balancing.master_list = weights.map((weight, index) => ({
    ifname: ifnameOf(index),
    w: Number(weight),
    m: isMain[index] ? '1' : '0',
  }));
};

/** Changes in the gateway's document which provider's addresses use which line. */
const editProviderRoutes = (routes: ProviderRoutes, { byProvider, providers: chosenProviders }: Sharing) => {
  routes.enable = byProvider ? '1' : '0';
  // If the user doesn't divide by provider, the gateway's own names stay.
  if (!byProvider) return;
  const choices = providerChoices(providersIn(routes));
  if (!chosenProviders.every((name) => choices.includes(name))) {
    throw new Error(I18n.t('createNet.otherProviders', { names: listed(choices) }));
  }
  if (routes.isp_list || routes.wan === undefined) routes.isp_list = chosenProviders.map((isp) => ({ isp }));
  else [routes.wan, routes.wan1] = chosenProviders;
};

const switchOff = (document: LineBalancing | ProviderRoutes) => {
  if (document.enable === '1') document.enable = '0';
};

/**
 * Returns a function for each of the gateway's documents, which writes the user's changes of the Internet lines into
 * it: `network` has the lines, `flowctrl` their speeds, `mllb` how they share the traffic, and `route_db` their
 * providers. `mayTag`: whether a line may carry a VLAN tag.
 */
export const editsOf = (form: LinesForm, before: LinesForm, mayTag: boolean): ConfigEdits => {
  const hasNewCount = form.count !== before.count;
  /**
   * How many lines the gateway has after the change. `edits.network` runs first and sets it: another user may have
   * changed it.
   */
  let { count } = form;

  const edits: ConfigEdits = {};
  edits.network = (ports) => {
    if (!hasNewCount) count = countOf(ports);
    editLines(ports, count, before, form, mayTag);
  };
  if (hasNewCount) {
    edits.flowctrl = (flow) => {
      flow.list = bandsOf(form.count, flow.list);
    };
  }
  if (hasNewCount || !hasSameBalancing(form.sharing, before.sharing)) {
    edits.mllb = (balancing) => {
      if (count > 1) editBalancing(balancing, sharingAfter(sharingOf(count, balancing, {}), before, form));
      else switchOff(balancing);
    };
  }
  // The international edition has no list of providers, so it only switches the division by provider off, when a single
  // line is left.
  const isSingleNow = hasNewCount && form.count === 1;
  const hasNewRoutes = hasNewCount || !hasSameProviders(form.sharing, before.sharing);
  if (isSingleNow || (hasNewRoutes && !Constant.isIntlVersion())) {
    edits.route_db = (routes) => {
      if (count > 1) editProviderRoutes(routes, sharingAfter(sharingOf(count, {}, routes), before, form));
      else switchOff(routes);
    };
  }
  return edits;
};
