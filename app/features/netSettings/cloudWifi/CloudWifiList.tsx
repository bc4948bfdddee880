import { useEffect, useRef } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { bandsOf } from '../wifi/bands';
import {
  type CloudSsid,
  cloudWifiKey,
  findController,
  findTemplate,
  fullReasonOf,
  readSsids,
  type SsidSource,
} from './cloudSsids';

export type CloudWifiParams = { network: NetworkRecord; source: SsidSource; ssid?: CloudSsid; onEdited: () => void };

/** The third radio is a second one for 5 GHz. */
const namesOfBands = ({ relatedRadio = '', ...ssid }: CloudSsid) => {
  const radios = relatedRadio.split(',').map((radio) => (radio === '3' ? '2' : radio));
  return bandsOf({ ...ssid, relatedRadio: [...new Set(radios)].join() });
};

/** Each finds where the cloud keeps a network's Wi-Fis. */
const sourceFinders = { template: findTemplate, controller: findController };

type Props = {
  network: NetworkRecord;
  /** What has the list of Wi-Fis: a template, or an access controller. */
  keeper: keyof typeof sourceFinders;
  /** Opens the page of an SSID, or that of a new one. */
  edit: (params: CloudWifiParams) => void;
  /** Called once when the list closes after a change. */
  reload?: () => void;
};

/**
 * Lists the Wi-Fis that the cloud keeps for a network, in a template or with an access controller (`keeper`). The user
 * can open one or add another. If he has changed something, `reload` is called when the list closes.
 */
export function CloudWifiList({ network, keeper, edit, reload }: Props) {
  const t = I18n.t;
  useHeader({ title: t('WifiSettingIntl.title'), subtitle: network.networkName });
  const query = useRead(cloudWifiKey(network, keeper), async () => {
    const source = await sourceFinders[keeper](network);
    return { source, ssidList: await readSsids(network, source) };
  });
  const hasEdit = useRef(false);
  const latestReload = useRef(reload);
  latestReload.current = reload;
  useEffect(() => () => void (hasEdit.current && latestReload.current?.()), []);
  const open = (source: SsidSource, ssid?: CloudSsid) =>
    edit({
      network,
      source,
      ssid,
      onEdited: () => {
        hasEdit.current = true;
      },
    });
  const add = ({ source, ssidList }: NonNullable<typeof query.data>) => {
    const fullReason = fullReasonOf(source, ssidList.length);
    if (fullReason) tell('common.notice', fullReason);
    else open(source);
  };
  const { data } = query;
  const noteOf = (ssid: CloudSsid) =>
    [namesOfBands(ssid), ssid.encryptionMode === 'open' && ssid.ppskEnable !== 'true' && t('createNet2.openWiFi')]
      .filter(Boolean)
      .join(' · ');
  return (
    <Screen
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
      foot={
        lookOnlyNote(network) ?? (
          <Button type="primary" disabled={!data} onPress={() => data && add(data)}>
            {t('netInfo.addNewWiFi')}
          </Button>
        )
      }
    >
      <Reading
        query={query}
        failure={t('netInfo.getConfFailTryLater')}
        isEmpty={({ ssidList }) => !ssidList.length}
        empty={<Empty icon="wifi" title={t('WifiSettingIntl.noData')} text={t('netInfo.noWifiText')} />}
      >
        {({ source, ssidList }) => (
          <Rows>
            {ssidList.map((ssid) => (
              <Row
                key={ssid.id}
                icon="wifi"
                title={ssid.ssidName}
                note={noteOf(ssid)}
                onPress={() => open(source, ssid)}
              />
            ))}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}
