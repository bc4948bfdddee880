import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { back } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { delPrivilege, editPrivilege } from '#/services/cloud/networkSharing';
import { askCloud } from './askCloud';
import { type Partner, readPartnersAnew } from './managers';

type Props = { route: { params: { network: NetworkRecord; manager: Partner } } };

/** What one person may do in a network, and the end of the share. */
export default function EditSharePermit({ route }: Props) {
  const t = I18n.t;
  const { network, manager } = route.params;
  const { userId, userName } = manager;
  useHeader({ title: t('netShare.netShareMan'), subtitle: network.networkName });
  const navigation = useNavigation();
  const [privilege, setPrivilege] = useState(manager.privilege);
  const [busy, setBusy] = useState<'save' | 'end'>();
  const [fault, setFault] = useState('');

  const run = async (what: 'save' | 'end', done: string) => {
    const groupId = network.nimboGroupId ?? '';
    setFault('');
    setBusy(what);
    const { success, msg } = await askCloud(network, () =>
      what === 'save' ? editPrivilege(groupId, userId, privilege ?? '') : delPrivilege(groupId, userId),
    );
    setBusy(undefined);
    if (!success) {
      const reason = msg || t('netShare.notChanged');
      setFault(reason);
      if (!navigation.isFocused()) toast.showCenterTips(`${userName}: ${reason}`, 3000);
      return;
    }
    void readPartnersAnew(network);
    toast.showCenterTips(t(done));
    if (navigation.isFocused()) back();
  };
  const askToEnd = () =>
    ask({
      title: t('netShare.endTitle'),
      message: t('netShare.endText', { name: userName }),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('netShare.end'), style: 'danger', onPress: () => void run('end', 'netShare.ended') },
      ],
    });

  const choices = [
    { value: 'WRITE', title: t('netShare.manage'), note: t('netShare.manageNote') },
    { value: 'READ', title: t('netShare.look'), note: t('netShare.lookNote') },
  ] as const;
  return (
    <Screen
      foot={
        <Button
          type="primary"
          loading={busy === 'save'}
          disabled={!!busy || !privilege || privilege === manager.privilege}
          onPress={() => void run('save', 'netShare.changed')}
        >
          {t('netShare.saveRight')}
        </Button>
      }
    >
      <Rows title={t('netShare.mayDo', { name: userName })}>
        {choices.map(({ value, title, note }) => (
          <Row
            key={value}
            {...{ title, note }}
            chosen={value === privilege}
            disabled={!!busy}
            onPress={() => setPrivilege(value)}
          />
        ))}
      </Rows>
      <Rows>
        <Row title={t('netShare.end')} icon="link-off" danger arrow={false} disabled={!!busy} onPress={askToEnd} />
      </Rows>
      {fault ? (
        <Text role="alert" style={styles.fault}>
          {fault}
        </Text>
      ) : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  fault: { ...type.text, color: Colors.danger5, paddingHorizontal: space.xs },
});
