import { useEffect, useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Urls } from '#/core/constants/Urls';
import type { StopFlag } from '#/core/helpers/time';
import { navigate, type ScreenProps } from '#/core/navigation';
import { isPrivateAddress } from '#/core/privateAddress';
import { I18n } from '#/core/text/I18n';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { pageTunnel } from '#/services/cloud/pageTunnel';
import { createTunnelService } from '#/services/cloud/tunnels';

const HTTPS_PORT = 443;
const TUNNEL_HOURS = 1;
const TUNNEL_TIMEOUT_MS = 60000;

/** Opens a tunnel through the cloud to the web page of a device behind the network's gateway. It lasts an hour. */
const openTunnel = async (network: NetworkRecord, address: string, stopFlag: StopFlag) => {
  const sn = gatewaySnOf(network);
  if (!sn) throw new Error(I18n.t('NetInfoDetail.noRouteDevice'));
  await demandWriting(network);
  const opening = createTunnelService(
    sn,
    address,
    'HTTPS',
    HTTPS_PORT,
    TUNNEL_HOURS,
    TUNNEL_TIMEOUT_MS,
    network,
    stopFlag,
  );
  const { code, msg, data } = await opening;
  if (code !== 0 || !data) throw new Error(msg);
  return data;
};

/**
 * Asks for the address of a device in the network, and opens the device's own web page. Away from the network, this
 * goes through the cloud.
 */
export default function OpenKestro({ route }: ScreenProps<'OpenKestro'>) {
  const t = I18n.t;
  const { network, fromNimbo, title = t('toolkit.openKestro') } = route.params;
  useHeader({ title, subtitle: network.networkName });
  const [address, setAddress] = useState(
    () => network.gwLayerDevices?.[0]?.localIp || new URL(network.mainDeviceUrl ?? Urls.kestro).hostname,
  );
  const [isChecked, setChecked] = useState(false);
  const isAddressValid = isPrivateAddress(address.trim());

  const [tunnel] = useState(() => pageTunnel(network));
  useEffect(() => tunnel.close, [tunnel]);

  const open = useWrite(
    async () => {
      if (!fromNimbo) return `http://${address.trim()}/`;
      return (await tunnel.open((stopFlag) => openTunnel(network, address.trim(), stopFlag)))?.url;
    },
    [],
    (url) => url && navigate('OvraViewCommon', { title, key: 'gateway', url }),
  );
  const confirm = () => {
    setChecked(true);
    if (isAddressValid) open.run();
  };
  return (
    <Screen
      foot={
        <Button type="primary" loading={open.isBusy} onPress={confirm}>
          {t('toolkit.openPage')}
        </Button>
      }
    >
      <Card>
        <Field
          label={t('toolkit.deviceAddress')}
          help={t('toolkit.deviceAddressHelp')}
          error={isChecked && !isAddressValid ? t('toolkit.addressRule') : undefined}
        >
          <Input
            value={address}
            onChangeText={setAddress}
            keyboardType="numbers-and-punctuation"
            autoCapitalize="none"
            autoCorrect={false}
            returnKeyType="go"
            onSubmitEditing={confirm}
          />
        </Field>
      </Card>
      <Card>
        <Picture source={getImage(t('imgPath.NetInfoDetail_OpenKestro_openKestroTip'))} />
        <Text style={type.text}>{t(fromNimbo ? 'toolkit.openFromAfar' : 'toolkit.openOnSite')}</Text>
      </Card>
    </Screen>
  );
}
