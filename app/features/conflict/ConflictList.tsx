import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Empty } from '#/components/screen/Empty';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { macText } from '#/core/helpers/mac';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { belongsToNone, type ConflictDevice } from '#/model/conflict/ConflictDevice';
import { CloudSearch } from './CloudSearch';
import type { ListParams } from './ConflictParams';
import { typeLabel } from './typeLabel';

/** New smart switches are added through the cloud, even on site. What is known here is enough for that. */
const joinsThroughCloud = ({ productType, networkId }: ConflictDevice) =>
  productType === 'LOQ' && belongsToNone(networkId);

/** Lists nearby devices that belong to no network or to another one. The user can add them to this one. */
export default function ConflictList({ route }: ScreenProps<'ConflictList'>) {
  const { network, conflictList, fromNimbo } = route.params;
  useHeader({ title: I18n.t('conflict.title'), subtitle: network.networkName });
  return fromNimbo && !conflictList ? <CloudSearch route={route} /> : <FoundDevices {...route.params} />;
}

/**
 * Lists nearby devices that aren't in this network (`conflictList`), with a button that adds all of them, or says that
 * there are none. If all are new smart switches, the user adds one at a time, by a tap. With `fromNimbo`, devices are
 * added through the cloud.
 */
function FoundDevices({ network, conflictList: foundDevices = [], fromNimbo, isPyk = false, ...params }: ListParams) {
  const t = I18n.t;
  const areSwitches = !fromNimbo && foundDevices.every(joinsThroughCloud);
  const addSwitch = ({ sn: deviceSn, deviceType: deviceModel, mac: deviceMac = '' }: ConflictDevice) =>
    navigate('ScanDeviceQrCode', { network, qrCodeInfo: { deviceType: 'LOQ', deviceModel, deviceSn, deviceMac } });
  const addDevices = () => {
    const [firstDevice] = foundDevices;
    if (areSwitches && firstDevice) return addSwitch(firstDevice);
    navigate('ConflictHandle', {
      kestroSid: network.kestroUserToken,
      ssidName: network.mainSsid,
      network,
      conflictList: foundDevices,
      fromNimbo,
      isPyk,
      isLoq: params.isLoq,
      isConfLoqDevList: params.isConfLoqDevList,
    });
  };
  if (!foundDevices.length) {
    return (
      <Screen>
        <Empty
          icon="chenggong"
          title={t('conflict.none')}
          text={t('conflict.noneText')}
          action={t('common.back')}
          onAction={() => back()}
        />
      </Screen>
    );
  }
  // Of several switches, the user taps the one that he wants to add.
  const addButton =
    areSwitches && foundDevices.length > 1 ? undefined : (
      <Button type="primary" onPress={addDevices}>
        {t('conflict.addToProject')}
      </Button>
    );
  return (
    <Screen foot={lookOnlyNote(network, !!fromNimbo || areSwitches) ?? addButton}>
      <Rows>
        {foundDevices.map((device) => (
          <DeviceRow
            key={device.sn}
            device={device}
            name={typeLabel(device.deviceType)}
            notes={[labelled('SN', device.sn), device.mac && labelled('MAC', macText(device.mac))]}
            onPress={areSwitches ? () => addSwitch(device) : undefined}
          />
        ))}
      </Rows>
    </Screen>
  );
}
