import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { back, navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { HandleParams, ListParams } from './ConflictParams';
import { DeviceRow } from './DeviceRow';

type Props = { route: { params: ListParams } };

/** Devices beside the network that belong to none, or to another one. */
export default function ConflictList({ route }: Props) {
  const t = I18n.t;
  const { network, conflictList = [], fromNimbo, isLoq, isPyk = false, isConfLoqDevList } = route.params;
  useHeader({ title: t('conflict.title'), subtitle: network.networkName });
  const add = () => {
    const params: HandleParams = {
      kestroSid: network.kestroUserToken,
      ssidName: network.mainSsid,
      ...{ network, conflictList, fromNimbo, isLoq, isPyk, isConfLoqDevList },
    };
    navigate('ConflictHandle', params);
  };
  if (!conflictList.length) {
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
  return (
    <Screen
      foot={
        <Button type="primary" onPress={add}>
          {t('conflict.addToProject')}
        </Button>
      }
    >
      <Rows>
        {conflictList.map((device) => (
          <DeviceRow
            key={device.sn}
            device={device}
            notes={[`SN: ${device.sn}`, ...(device.mac ? [`MAC: ${device.mac}`] : [])]}
          />
        ))}
      </Rows>
    </Screen>
  );
}
