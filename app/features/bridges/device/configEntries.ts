import { Canceled } from '#/core/changes/Canceled';
import { Constant } from '#/core/constants/Constant';
import { I18n, withUnit } from '#/core/text/I18n';
import { DISTANCE_BRIDGE_MODELS } from '#/model/catalog/models';
import { nbGetNetworkConfig, nbGetPykWireless, nbGetRadioConfig } from '#/services/device/bridges/bridgeDocuments';
import type { WdsPairDevice } from '#/services/device/bridges/bridgeRecords';
import { isHead } from '../access/bridgeNames';
import type { useBridge } from '../access/useBridge';
import { withReason } from '../access/withReason';
import { initCountryCode, nameOfCountry } from './countries';

/** A setting of a bridge. */
export type BridgeConfigEntry = {
  key: 'networkConfig' | 'chanelConfig' | 'txpowerConfig' | 'distanceConfig' | 'bandWidthConfig' | 'countryConfig';
  name: string;
  /** What is set now; undefined when it could not be read. */
  value?: string;
  /** False: it is set at the recorder's end of the link. */
  needConfig: boolean;
  needShow: boolean;
  /** The editions that show it. */
  appRegion: ('China' | 'International')[];
};

type BridgeValues = Partial<Record<BridgeConfigEntry['key'], string>>;

const powers: Record<number, string> = { 50: 'powerLow', 75: 'powerMiddle', 100: 'powerHigh' };
export const getTxpowerDesc = (txpower?: string | number) => I18n.t(`netInfo.${powers[Number(txpower)] ?? 'auto'}`);

/** Converts metres to whole kilometres. Leaves texts such as "auto" as they are. */
export const kilometresOf = (distance?: string | number) =>
  Number(distance) >= 0 ? `${Math.round(Number(distance) / 1000)}` : `${distance}`;

export const orAuto = (value: string | undefined, unit = '') =>
  !value || value === 'auto' ? I18n.t('netInfo.auto') : unit ? withUnit(value, unit) : value;

/** Reads the settings of a wireless bridge as texts. Stops at the first that can't be read; `fault` says why. */
export const readValues = async (
  runAtBridge: ReturnType<typeof useBridge>,
  sn: string,
): Promise<{ values: BridgeValues; fault?: string }> => {
  const values: BridgeValues = {};
  /** By the key of the text that tells the user if one fails. */
  const readers: Record<string, () => Promise<void>> = {
    failedGetNetworkConfiguration: async () => {
      const { wan } = await runAtBridge((weburl, sid) => nbGetNetworkConfig(weburl, sid, true, sn));
      values.networkConfig = I18n.t(`netBridgeMng.${wan?.[0]?.proto === 'dhcp' ? 'dynamicIp' : 'staticIp'}`);
    },
    powerFailure: async () => {
      const { radioList } = await runAtBridge((weburl, sid) => nbGetRadioConfig(weburl, sid, true, sn));
      const { channel, txpower, distance } = radioList?.[0] ?? {};
      values.chanelConfig = orAuto(channel);
      values.txpowerConfig = getTxpowerDesc(txpower);
      values.distanceConfig = orAuto(kilometresOf(distance ?? 'auto'), 'km');
    },
    failedGetBandwidth: async () => {
      const { radioList } = await runAtBridge((weburl, sid) => nbGetPykWireless(weburl, sid, true, sn));
      values.bandWidthConfig = orAuto(radioList?.[0]?.bandWidth, 'MHz');
    },
    failedGetCountry: async () => {
      if (!Constant.isIntlVersion()) return;
      const { currentCountry } = await initCountryCode(runAtBridge);
      values.countryConfig = currentCountry ? nameOfCountry(currentCountry) : '';
    },
  };
  for (const [key, read] of Object.entries(readers)) {
    try {
      await read();
    } catch (error) {
      if (error instanceof Canceled) throw error;
      return { values, fault: withReason(`netBridgeMng.${key}`, error) };
    }
  }
  return { values };
};

const everywhere: BridgeConfigEntry['appRegion'] = ['China', 'International'];

/**
 * Returns the settings that the page of a wireless bridge lists in this edition: its address (`networkConfig`), and
 * those of its radio link (`wifiConfig`). `needConfig` is false for settings that can only be changed at the other end
 * of the link, the recorder's.
 */
export const entriesOf = (bridge: Pick<WdsPairDevice, 'role' | 'dev_type'>, values: BridgeValues = {}) => {
  const atHead = isHead(bridge);
  const hasDistance = DISTANCE_BRIDGE_MODELS.includes(bridge.dev_type);
  const entry = (
    key: BridgeConfigEntry['key'],
    name: string,
    needConfig = true,
    otherFields: Partial<BridgeConfigEntry> = {},
  ): BridgeConfigEntry => ({
    key,
    name: I18n.t(name),
    value: values[key],
    needConfig,
    needShow: true,
    appRegion: everywhere,
    ...otherFields,
  });
  const region = Constant.isIntlVersion() ? 'International' : 'China';
  const isShown = ({ needShow, appRegion }: BridgeConfigEntry) => needShow && appRegion.includes(region);
  return {
    networkConfig: [entry('networkConfig', 'netBridgeMng.address')].filter(isShown),
    wifiConfig: [
      entry('chanelConfig', 'common.channel', atHead),
      entry('bandWidthConfig', 'netBridgeMng.bandWidth', atHead),
      entry('txpowerConfig', 'netInfo.transmitPower'),
      entry('distanceConfig', 'netBridgeMng.distance', true, { needShow: hasDistance }),
      entry('countryConfig', 'netBridgeMng.country', atHead, { appRegion: ['International'] }),
    ].filter(isShown),
  };
};
