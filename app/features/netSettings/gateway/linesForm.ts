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

/** A gateway that uses other names knows no more than these. */
export const providerChoices = (named: string[]): string[] =>
  named.every((name) => providers.includes(name)) ? providers : [...new Set(named)];

const namedIn = ({ isp_list, wan, wan1 }: ProviderRoutes) =>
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

const each = <T>(count: number, make: (index: number) => T) => Array.from({ length: count }, (_, index) => make(index));
const ifnameOf = (index: number) => lineName(index).toLowerCase() as LineName;

const freshSharing = (count: number): Sharing => ({
  isOn: true,
  mode: 'weight',
  policy: 'session',
  weights: each(count, () => '1'),
  isMain: each(count, (index) => index === 0),
  byProvider: false,
  providers: each(count, () => AUTO_PROVIDER),
});

const sharingOf = (count: number, mllb: LineBalancing, routes: ProviderRoutes): Sharing => {
  const { mode, policy, weight_list, master_list = [], intf_cnt = count } = mllb;
  const isMaster = mode === 'master';
  const weight = (index: number) => {
    const ifname = ifnameOf(index);
    const row = (isMaster ? master_list : weight_list)?.find((one) => one.ifname === ifname);
    return `${row?.w ?? (isMaster ? undefined : mllb[ifname]) ?? 1}`;
  };
  const { isp_list, enable } = routes;
  const role = (index: number) => master_list.find(({ ifname }) => ifname === ifnameOf(index))?.m;
  return {
    isOn: mllb.enable !== '0' && Number(intf_cnt) === count,
    mode: isMaster ? 'master' : 'weight',
    policy: policy === 'sip' ? 'sip' : 'session',
    weights: each(count, weight),
    isMain: each(count, (index) => (isMaster && role(index) !== undefined ? `${role(index)}` === '1' : index === 0)),
    byProvider: enable !== '0',
    providers: each(count, (index) => `${isp_list?.[index]?.isp ?? routes[ifnameOf(index)] ?? AUTO_PROVIDER}`),
  };
};

export const countOf = ({ wan = [], wanNum }: WanLanConfig) => Math.max(1, Number(wanNum) || wan.length);

export const linesFormOf = (ports: WanLanConfig, mllb: LineBalancing = {}, routes: ProviderRoutes = {}): LinesForm => {
  const count = countOf(ports);
  if (!ports.wan?.length) throw new Error(I18n.t('sceneConfig.notCommandReturned'));
  return {
    count,
    lines: each(Math.max(MAX_LINES, count), (index) => configOf(ports.wan?.[index], index)),
    sharing: count > 1 ? sharingOf(count, mllb, routes) : freshSharing(count),
  };
};

/** Changes the number of lines. Unused ones lose their VLAN, and the sharing goes back to its defaults. */
export const withCount = ({ lines }: LinesForm, count: number): LinesForm => ({
  count,
  lines: lines.map((line, index) => (index < count ? line : { ...line, vlanTagging: false, vlanId: '' })),
  sharing: freshSharing(count),
});

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

const isWeight = (text: string) => /^[1-9]\d*$/.test(text) && Number(text) <= 10000;

export const sharingFault = ({ count, sharing }: LinesForm, before?: LinesForm): string | undefined => {
  if (count < 2 || isSame(sharing, before?.sharing)) return undefined;
  const { mode, isMain, weights } = sharing;
  const wrong = weights.findIndex((weight) => !isWeight(weight));
  if (wrong >= 0) return I18n.t('createNet.weightInputErrorTip', { wan: lineName(wrong) });
  const isOneSided = mode === 'master' && new Set(isMain).size < 2;
  return isOneSided ? I18n.t('createNet.reserveOneIntfTip') : undefined;
};

const balanceOf = ({ isOn, mode, policy, weights, isMain }: Sharing) => [
  isOn,
  mode,
  policy,
  weights,
  mode === 'master' && isMain,
];
const routesOf = ({ byProvider, providers }: Sharing) => [byProvider, providers];

export const isSameForm = (a: LinesForm, b: LinesForm) =>
  a.count === b.count &&
  a.lines.every((line, index) => index >= a.count || isSameConfig(line, b.lines[index] ?? {})) &&
  isSame(a.sharing, b.sharing);

/** Applies what the user has changed since `before` to the sharing as it is now. */
const withSharing = (current: Sharing, entered: Sharing, before: Sharing): Sharing => {
  const one = <K extends keyof Sharing>(name: K) => (entered[name] === before[name] ? current : entered)[name];
  const entries = <T>(of: (sharing: Sharing) => T[]): T[] =>
    of(current).map((entry, index) => {
      const wantedItem = of(entered)[index];
      return wantedItem === undefined || wantedItem === of(before)[index] ? entry : wantedItem;
    });
  return {
    isOn: one('isOn'),
    mode: one('mode'),
    policy: one('policy'),
    byProvider: one('byProvider'),
    weights: entries(({ weights }) => weights),
    isMain: entries(({ isMain }) => isMain),
    providers: entries((sharing) => sharing.providers),
  };
};

const balance = (current: LineBalancing, { isOn, mode, policy, weights, isMain }: Sharing) => {
  Object.assign(current, { mode, policy, intf_cnt: weights.length }, isOn && { enable: '1' });
  if (mode === 'weight') Object.assign(current, weightsFor(current, weights));
  else
    current.master_list = weights.map((w, index) => ({
      ifname: ifnameOf(index),
      w: Number(w),
      m: isMain[index] ? '1' : '0',
    }));
};

const route = (current: ProviderRoutes, { byProvider, providers: wanted }: Sharing) => {
  current.enable = byProvider ? '1' : '0';
  // If the user doesn't divide by provider, the gateway's own names stay.
  if (!byProvider) return;
  const known = providerChoices(namedIn(current));
  if (!wanted.every((name) => known.includes(name))) {
    throw new Error(I18n.t('createNet.otherProviders', { names: listed(known) }));
  }
  if (current.isp_list || current.wan === undefined) current.isp_list = wanted.map((isp) => ({ isp }));
  else Object.assign(current, { wan: wanted[0], wan1: wanted[1] });
};

/** Returns the user's changes by document. */
export const editsOf = (form: LinesForm, before: LinesForm, mayTag: boolean): ConfigEdits => {
  const { count, lines, sharing } = form;
  const isOtherCount = count !== before.count;
  const edits: ConfigEdits = {};
  /** `edits.network` runs first and sets this: another user may have changed the number of lines. */
  let wanted = count;
  const sharingNow = (mllb: LineBalancing, routes: ProviderRoutes) =>
    isOtherCount ? sharing : withSharing(sharingOf(wanted, mllb, routes), sharing, before.sharing);
  edits.network = (current) => {
    wanted = isOtherCount ? count : countOf(current);
    const line = (index: number) => {
      const currentLine = current.wan?.[index];
      // A line that isn't there is written whole.
      return withConfig(
        currentLine ?? { proto: 'dhcp' },
        lines[index] ?? {},
        (currentLine && before.lines[index]) ?? {},
        mayTag,
      );
    };
    // A gateway may remember lines that are not in use.
    const spare = isOtherCount ? [] : (current.wan ?? []).slice(wanted);
    current.wan = [...each(wanted, line), ...spare];
    if (Number(current.wanNum) !== wanted) current.wanNum = `${wanted}`;
  };
  if (isOtherCount) {
    edits.flowctrl = (current) => {
      current.list = bandsOf(count, current.list);
    };
  }
  const isOff = isOtherCount && count === 1;
  if (isOff || isOtherCount || !isSame(balanceOf(sharing), balanceOf(before.sharing))) {
    edits.mllb = (current) => {
      if (wanted > 1) balance(current, sharingNow(current, {}));
      else if (current.enable === '1') current.enable = '0';
    };
  }
  // The international edition has no list of providers.
  const isRouted = !Constant.isIntlVersion() && (isOtherCount || !isSame(routesOf(sharing), routesOf(before.sharing)));
  if (isOff || isRouted) {
    edits.route_db = (current) => {
      if (wanted > 1) route(current, sharingNow({}, current));
      else if (current.enable === '1') current.enable = '0';
    };
  }
  return edits;
};
