import { useEffect, useState } from 'react';
import { InterferenceChart, loadOf } from '#/components/chart/InterferenceChart';
import type { CurveTab } from '#/components/chart/interferenceCurves';
import { useHeader } from '#/components/header/useHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { interfereTest, speedTestAddListener } from '#/services/device/measurement';
import { parseScan } from './scan';

const SCAN_INTERVAL_MS = 31000;

const firstTabs: Record<string, CurveTab | undefined> = { '5G': '5.8G', '5.2G': '5.2G' };

/** The load of the device's channel in percent. */
const shareOf = (device: DeviceRecord, tab: CurveTab) => {
  const { channelUtil } = transformDeviceInfo(device, false);
  return Number.parseInt(channelUtil.split(',')[tab === '2.4G' ? 0 : 1] ?? '', 10);
};

/** A router of the home, with how busy its channel in the band `tab` is. */
function Device({ device, tab }: { device: DeviceRecord; tab: CurveTab }) {
  const t = I18n.t;
  const share = shareOf(device, tab);
  const isKnown = !Number.isNaN(share);
  const [tone, load] = loadOf(share);
  const address = t('homeService.address', { ip: device.localIp || '–' });
  return (
    <Row
      title={transformDeviceInfo(device, true).devname}
      note={isKnown ? `${address}\n${t('homeService.inUse', { share })}` : address}
      right={isKnown ? <StatusBadge tone={tone} text={t(load)} /> : undefined}
    />
  );
}

/**
 * Shows the Wi-Fis nearby in a chart of their channels, where overlaps disturb, and how busy the channels of the home's
 * routers are. Scans again and again while it is open.
 */
export default function HomeNetChannelInterfere({ route }: ScreenProps<'HomeNetChannelInterfere'>) {
  const t = I18n.t;
  const { scanResult, connectApInfo, network } = route.params;
  const firstTab = firstTabs[connectApInfo?.accessType ?? ''] ?? '2.4G';
  const [scan, setScan] = useState(() => parseScan(scanResult) ?? []);
  const [tab, setTab] = useState(firstTab);
  useHeader({ title: t('homeService.interference'), subtitle: network?.networkName });
  useEffect(() => {
    const listener = speedTestAddListener('interfereTest', 'speed', (answer) => {
      const nearbyWifis = parseScan(answer.scanResult);
      if (!nearbyWifis) return toast.showCenterTips(I18n.t('homeService.scanFailed'));
      setScan(nearbyWifis);
      setTab(firstTab);
    });
    const timer = setInterval(interfereTest, SCAN_INTERVAL_MS);
    return () => {
      clearInterval(timer);
      listener.remove();
    };
  }, [firstTab]);
  const onlineDevices = network?.deviceList?.filter(({ onlineStatus }) => onlineStatus === 'ON') ?? [];
  return (
    <Screen>
      <InterferenceChart tab={tab} onTab={setTab} scan={scan} highlightedSsid={network?.mainSsid} />
      {onlineDevices.length ? (
        <Rows title={t('baseScene.router')}>
          {onlineDevices.map((device) => (
            <Device key={device.serialNumber} device={device} tab={tab} />
          ))}
        </Rows>
      ) : null}
    </Screen>
  );
}
