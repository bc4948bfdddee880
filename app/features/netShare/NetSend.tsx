import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Dialog } from '#/components/overlay/Dialog';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { isPhoneNumber, phoneDigits } from '#/features/account';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { syncShareNetworks } from '#/model/sync/syncNetworks';
import { sendNetToOther } from '#/services/cloud/networkSharing';
import { askCloud } from './askCloud';

type Props = { route: { params: { network: NetworkRecord } } };

/** Hands a network over to the customer whom it belongs to. */
export default function NetSend({ route }: Props) {
  const t = I18n.t;
  const { network } = route.params;
  useHeader({ title: t('NetSend.title'), subtitle: network.networkName });
  const navigation = useNavigation();
  const [account, setAccount] = useState('');
  const [fault, setFault] = useState('');
  const [isBusy, setBusy] = useState(false);
  const isIntl = Constant.isIntlVersion();

  const send = async () => {
    setBusy(true);
    const reply = await askCloud(network, () => sendNetToOther({ groupId: network.nimboGroupId, account }));
    // The record of a network that stays shared with us keeps the password of its devices.
    if (reply.success) await syncShareNetworks();
    setBusy(false);
    if (!reply.success) {
      setFault(reply.msg || t('NetSend.failed'));
      if (!navigation.isFocused()) toast.showCenterTips(t('NetSend.failed'), 3000);
      return;
    }
    const { qrCodeUrl } = reply as { qrCodeUrl?: string };
    if (navigation.isFocused()) navigate('NetSendByQrCode', { sendParams: { phone: account, qrCodeUrl } });
  };
  const ask = () => {
    if (!account) return setFault(t(isIntl ? 'NetSend.whichAccount' : 'NetSend.whichPhone'));
    if (!isIntl && !isPhoneNumber(account)) return setFault(t('NetSend.errorPhone'));
    setFault('');
    Dialog.confirm({
      title: t('NetSend.question'),
      content: t('NetSend.effect', { network: network.networkName, account }),
      confirmText: t('NetSend.send'),
      onConfirmPress: () => void send(),
    });
  };

  return (
    <Screen
      foot={
        <Button type="primary" loading={isBusy} onPress={ask}>
          {t('NetSend.send')}
        </Button>
      }
    >
      <Card>
        <Field
          label={t(isIntl ? 'NetSend.account' : 'NetSend.phone')}
          help={t(isIntl ? 'NetSend.accountHelp' : 'NetSend.phoneHelp')}
          error={fault}
        >
          <Input
            value={account}
            onChangeText={(text) => {
              setAccount(isIntl ? text.trim() : phoneDigits(text));
              setFault('');
            }}
            keyboardType={isIntl ? 'email-address' : 'phone-pad'}
            onSubmitEditing={ask}
            editable={!isBusy}
            clear
          />
        </Field>
      </Card>
      <Card title={t('NetSend.whatHappens')}>
        <Text style={type.text}>{t('NetSend.moves')}</Text>
        <Text style={type.text}>{t('NetSend.stays')}</Text>
      </Card>
    </Screen>
  );
}
