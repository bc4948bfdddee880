import { Canceled } from '#/core/changes/Canceled';
import { Constant } from '#/core/constants/Constant';
import { LONG_RANGE_BRIDGE_MODELS } from '#/model/catalog/models';
import { pykGetWifiAbility } from '#/services/device/bridges/bridgeCare';
import {
  type BridgeRadio,
  nbGetPykCountryRadio,
  nbGetRadioConfig,
  nbSetRadioConfig,
} from '#/services/device/bridges/bridgeDocuments';
import type { WdsPairDevice } from '#/services/device/bridges/bridgeRecords';
import type { useBridge } from '../access/useBridge';
import { type BridgeConfigEntry, getTxpowerDesc, kilometresOf, orAuto } from './configEntries';
import { writeOverLink } from './writeOverLink';

type BridgeRunner = ReturnType<typeof useBridge>;
type Bridge = Pick<WdsPairDevice, 'sn' | 'dev_type'>;

const upTo = (highestNumber: number) => Array.from({ length: highestNumber }, (_, index) => `${index + 1}`);

/** Used if the bridge doesn't tell which channels its country allows. */
const usualChannels: Record<string, string[]> = {
  '2.4G': upTo(13),
  '5G': ['36', '40', '44', '48', '52', '56', '60', '64', '149', '153', '157', '161', '165'],
};

const readChannels = async (runAtBridge: BridgeRunner, band: string) => {
  const usualList = usualChannels[band] ?? [];
  if (!Constant.isIntlVersion()) return usualList;
  try {
    const allowed = await runAtBridge((weburl, sid) => nbGetPykCountryRadio(weburl, sid, 'channellist', true));
    const list = band === '2.4G' ? allowed.channel_2G : allowed.channel_5G;
    return list?.map(({ channel }) => `${channel}`) ?? usualList;
  } catch (error) {
    if (error instanceof Canceled) throw error;
    return usualList;
  }
};

/** Returns the possible distances in kilometres. Without an answer, the model decides. */
const readDistances = async (runAtBridge: BridgeRunner, { dev_type }: Bridge) => {
  const { success, data } = await runAtBridge((weburl, sid) => pykGetWifiAbility(weburl, sid));
  if (!success || !data?.distance) return upTo(LONG_RANGE_BRIDGE_MODELS.includes(dev_type) ? 6 : 3);
  const { automatic_range, distance_max = '6000' } = data.distance;
  const kilometres = upTo(Math.floor(Number(distance_max) / 1000) || 0);
  return automatic_range === '1' ? ['auto', ...kilometres] : kilometres;
};

/** One setting of the link's radio: its possible values, and the current one. */
export type RadioChoice = {
  field: 'channel' | 'txpower' | 'distance';
  choices: { value: string; text: string }[];
  currentValue?: string;
};

type Key = BridgeConfigEntry['key'];

const readFirstRadio = async (runAtBridge: BridgeRunner, sn: string): Promise<BridgeRadio> => {
  const { radioList } = await runAtBridge((weburl, sid) => nbGetRadioConfig(weburl, sid, true, sn));
  const [radio] = radioList ?? [];
  if (!radio) throw new Error();
  return radio;
};

const POWERS = ['auto', '50', '75', '100'];

/**
 * Reads the possible values of one radio setting, and the one that the wireless bridge has now. `key`: the transmit
 * power, the distance, or otherwise the channel.
 */
export const readRadioChoice = async (runAtBridge: BridgeRunner, bridge: Bridge, key: Key): Promise<RadioChoice> => {
  const { type, channel = 'auto', txpower, distance } = await readFirstRadio(runAtBridge, bridge.sn);
  if (key === 'txpowerConfig') {
    const choices = POWERS.map((value) => ({ value, text: getTxpowerDesc(value) }));
    return { field: 'txpower', choices, currentValue: POWERS.includes(`${txpower}`) ? `${txpower}` : 'auto' };
  }
  if (key === 'distanceConfig') {
    const choices = (await readDistances(runAtBridge, bridge)).map((kilometres) => ({
      value: kilometres === 'auto' ? kilometres : `${Number(kilometres) * 1000}`,
      text: orAuto(kilometres, 'km'),
    }));
    // The distance may lie between two whole kilometres.
    const currentText = orAuto(kilometresOf(distance), 'km');
    return { field: 'distance', choices, currentValue: choices.find(({ text }) => text === currentText)?.value };
  }
  const choices = ['auto', ...(await readChannels(runAtBridge, type))].map((value) => ({ value, text: orAuto(value) }));
  return { field: 'channel', choices, currentValue: `${channel}` };
};

/** Changes only this setting. The others stay, even if they are none of the choices. */
export const saveRadioChoice = (
  runAtBridge: BridgeRunner,
  sn: string,
  field: RadioChoice['field'],
  value: string,
): Promise<void> =>
  writeOverLink(
    () => runAtBridge((weburl, sid) => nbSetRadioConfig(weburl, sid, { [field]: value }, true, sn)),
    async () => `${(await readFirstRadio(runAtBridge, sn))[field]}` === value,
  );
