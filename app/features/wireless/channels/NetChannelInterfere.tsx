import { useMemo, useState } from 'react';
import { InterferenceChart, loadOf } from '#/components/chart/InterferenceChart';
import type { CurveTab, InterfereScanEntry } from '#/components/chart/interferenceCurves';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import type { ScreenProps } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';

/** Returns an empty list if the text can't be read. */
const parse = (text: string): InterfereScanEntry[] => {
  try {
    const list = JSON.parse(text);
    return Array.isArray(list) ? list : [];
  } catch {
    return [];
  }
};

/** Returns the tab with the band that the phone uses. */
const tabFor = (accessType?: string): CurveTab => {
  if (accessType === '5G') return '5.8G';
  return accessType === '5.2G' ? '5.2G' : '2.4G';
};

/**
 * Shows a chart of the Wi-Fis that the phone has heard at one place, and how their channels overlap. Above it stands
 * the access point that the phone is joined to, with how busy its channel is.
 */
export default function NetChannelInterfere({ route }: ScreenProps<'NetChannelInterfere'>) {
  const { scanResult, connectApInfo, network } = route.params;
  const heardWifis = useMemo(() => parse(scanResult), [scanResult]);
  const [tab, setTab] = useState(() => tabFor(connectApInfo?.accessType));
  useHeader({ title: I18n.t('NetCheck.channelDisturbance'), subtitle: network.mainSsid });
  const band = connectApInfo?.accessType?.startsWith('5') ? 1 : 0;
  /** Returns the part for the phone's band of a text like "6,149". A missing radio is "null" there. */
  const partOfBand = (text?: string) => `${text ?? ''}`.split(',')[band]?.replace('null', '') ?? '';
  const busyShare = partOfBand(connectApInfo?.chutil);
  const [tone, text] = loadOf(Number(busyShare));
  return (
    <Screen>
      {connectApInfo?.serialNumber ? (
        <Rows>
          <DeviceRow
            device={connectApInfo}
            notes={[network.mainSsid, `${I18n.t('NetCheck.channel2')} ${partOfBand(connectApInfo.channel) || '–'}`]}
            badge={
              busyShare ? (
                <StatusBadge
                  tone={tone}
                  text={`${labelled(I18n.t('NetCheck.utilization'), withUnit(busyShare, '%'))} · ${I18n.t(text)}`}
                />
              ) : undefined
            }
          />
        </Rows>
      ) : null}
      <InterferenceChart tab={tab} onTab={setTab} scan={heardWifis} mainSsid={network.mainSsid} />
    </Screen>
  );
}
