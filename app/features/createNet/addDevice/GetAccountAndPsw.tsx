import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { back, type ScreenProps, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/**
 * Has the customer's old router send its Internet account and password through a cable to the new one, and passes them
 * on to the page before. If the user cancels, that page gets none.
 */
export default function GetAccountAndPsw({ route }: ScreenProps<'GetAccountAndPsw'>) {
  const t = I18n.t;
  const { learn: awaitAccount, onAccount } = route.params;
  const leave = () => {
    onAccount();
    back({ key: route.key });
  };
  useHeader({ title: t('accountAndPsw.getAccountPsw'), onBack: leave });
  useBackButton(leave);
  const [fault, setFault] = useState<string>();
  const findAccount = useWrite(
    async () => {
      const account = await awaitAccount();
      if (!account) throw new Error(t('utils.getTimeout'));
      return account;
    },
    [],
    (account) => {
      onAccount(account);
      back({ key: route.key });
    },
    { setFault },
  );
  const { isBusy } = findAccount;
  return (
    <Screen
      foot={[
        <Button key="cancel" onPress={leave}>
          {t('common.cancel')}
        </Button>,
        <Button key="learn" type="primary" loading={isBusy} onPress={() => findAccount.run()}>
          {t('makeSchemes.continue')}
        </Button>,
      ]}
    >
      {fault ? <Notice tone="danger" text={fault} /> : null}
      {isBusy ? (
        <RunProgress needsPhone title={t('createNet.learning')} />
      ) : (
        <Card style={styles.card}>
          <Picture source={getImage(t('imgPath.GetAccountAndPsw_GetAccountAndPsw_lianxian'))} style={styles.picture} />
          <Text style={[type.text, styles.centred]}>{t('createNet.learnHow')}</Text>
        </Card>
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center' },
  picture: { width: 220 },
  centred: { textAlign: 'center' },
});
