import { Urls } from '#/core/constants/Urls';
import { formatMac } from '#/core/helpers/mac';
import { commonDelay } from '#/core/helpers/time';
import { WrongPassword } from '#/model/onSite/deviceAccess';
import { openUnasked } from '#/model/onSite/knownPasswords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type WifiEntry, wifi } from '#/platform/wifi';
import { type CloudRequest, cloudCall, type GroupId } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';
import { getDirectConnectApInfo } from '#/services/device/directConnect';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import { kestroDevRadioGet } from '#/services/device/radio';
import type { BssidMapEntry, RoamApRecord, RoamRadioInfo } from './RoamingEvent';

/** A Wi-Fi that the phone has heard. */
type HeardWifi = Partial<WifiEntry> & Pick<WifiEntry, 'BSSID'>;

const readBssidMap = cloudCall(
  (groupId: GroupId, list: HeardWifi[]): CloudRequest<{ list: BssidMapEntry[] }> => ({
    method: 'POST',
    route: Urls.nimboPath.scanRoamingDataRequest(groupId ?? ''),
    data: { list: [...list] } satisfies { list: HeardWifi[] },
    timeout: 30000,
    wait: 35000,
  }),
  ({ code, msg, list }) => ({ code, msg, data: list }),
);

/** Asks the cloud which access points the phone has heard. */
export const scanRoamingDataFromNimbo = async (network: NetworkRecord, list: HeardWifi[]) => {
  const failure = { success: false, code: -1, data: null };
  const reply = await withTenant(network, () => readBssidMap(network.nimboGroupId, list)).catch(() => failure);
  return reply.code === undefined ? failure : reply;
};

/**
 * Turns the cloud's answer about a heard Wi-Fi into a record of the access point that sends it. Returns null if the
 * cloud doesn't know it.
 */
export const BssidTurnAp = ({ sn, name, productClass, mac, ...radio }: BssidMapEntry): RoamApRecord | null =>
  sn
    ? {
        aliasName: name || '',
        model: productClass || '',
        product_class: productClass || '',
        serial_num: sn,
        sys_mac: mac,
        rssi: radio.rssi,
        cw: radio.cw,
        bssid: radio.bssid,
        channel: radio.channel,
        type: radio.type,
        ssid: radio.ssid,
        frequency: radio.frequency,
      }
    : null;

/** Returns the first access point that the cloud recognises. */
export const roamingBssidTurnAp = async (network: NetworkRecord, list: HeardWifi[]): Promise<RoamApRecord | null> => {
  const [firstEntry] = (await scanRoamingDataFromNimbo(network, list)).data ?? [];
  return firstEntry ? BssidTurnAp(firstEntry) : null;
};

const isSameBssid = (a = '', b = '') => !!a && formatMac(a).toUpperCase() === formatMac(b).toUpperCase();

/** Returns the access point with that BSSID, from `knownEntries` or else from the cloud. */
export const findPoint = async (network: NetworkRecord, BSSID: string, knownEntries: BssidMapEntry[] = []) => {
  const entry = knownEntries.find(({ bssid }) => isSameBssid(bssid, BSSID));
  const point = entry ? BssidTurnAp(entry) : await roamingBssidTurnAp(network, [{ BSSID }]);
  return point && isSameBssid(`${point.bssid}`, BSSID) ? point : null;
};

/**
 * Returns the joined access point if it is the network's. Others have the same address, but must not get the password.
 */
const findJoinedPoint = async (network: NetworkRecord, knownEntries: BssidMapEntry[]) => {
  if (!(await checkWifiConnect(network.ssidList, network.mainSsid)).success) return null;
  return findPoint(network, await wifi.getBSSID().catch(() => ''), knownEntries);
};

const REFUSED = -2;

/**
 * Logs in to the joined access point with the passwords that are known for the network. Returns its answer, or
 * undefined if none fits. Refusals count for one access point: the next may have another password.
 */
const logIn = (network: NetworkRecord, { serial_num }: RoamApRecord) =>
  openUnasked(network, `joined to ${serial_num}`, async (kestroPassword) => {
    const login = await getDirectConnectApInfo({ ...network, kestroPassword });
    if (login.code === REFUSED) throw new WrongPassword(login.msg);
    return login;
  });

const textOf = (value: unknown) => (value === undefined || value === null ? '' : `${value}`);

/** Reads the radios of the joined access point: that for 2.4 GHz, then that for 5 GHz. Returns none if that fails. */
const readRadios = async (sessionId = ''): Promise<Record<string, unknown>[]> => {
  const isSlow = true;
  try {
    const document = await kestroDevRadioGet(Urls.kestro254, sessionId, undefined, isSlow);
    return (document?.radioList ?? []) as Record<string, unknown>[];
  } catch (error) {
    console.log('the radios of the joined access point were not read', `${error}`);
    return [];
  }
};

/**
 * Returns what the access point to which the phone is joined says about itself (`directAP`), and the power, channel and
 * reach of its two radios. What can't be read stays empty. All is empty if the access point is another network's.
 * `waitFirst`: the phone has only just changed to it. `knownEntries`: access points that the cloud has already named.
 */
export const getDevInfoNetRoaming = async (
  network: NetworkRecord,
  waitFirst: boolean,
  knownEntries: BssidMapEntry[] = [],
): Promise<RoamRadioInfo> => {
  // Just after a change, the phone reaches no device.
  if (waitFirst) await commonDelay(2000);
  const joinedPoint = await findJoinedPoint(network, knownEntries);
  const login = joinedPoint ? await logIn(network, joinedPoint) : undefined;
  const [lowRadio, highRadio] = joinedPoint ? await readRadios(login?.token254) : [];
  return {
    txpower24Value: textOf(lowRadio?.txpower),
    txpower5Value: textOf(highRadio?.txpower),
    channel24Value: textOf(lowRadio?.channel),
    channel5Value: textOf(highRadio?.channel),
    coverage24Value: textOf(lowRadio?.beacon_txpow),
    coverage5Value: textOf(highRadio?.beacon_txpow),
    devRespRssi24Value: textOf(lowRadio?.assoc_rssi),
    devRespRssi5Value: textOf(highRadio?.assoc_rssi),
    directAP: login?.code === 0 && login.apInfo ? { ...login.apInfo } : '',
  };
};

/** Returns the band of a frequency in MHz, or an empty text for any other. */
export const setFrequency = (frequency?: number): '2.4G' | '5G' | '' => {
  if (!frequency) return '';
  if (frequency > 2400 && frequency < 2500) return '2.4G';
  return frequency > 4900 && frequency < 5900 ? '5G' : '';
};
