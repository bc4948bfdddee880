import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Field } from '#/components/screen/Field';
import { IconTile } from '#/components/screen/IconTile';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { back, replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { openLink } from '#/platform/links';
import { refuse, SUB_ACCOUNTS, type SubAccountRecord, takeOn } from './subAccounts';

/** One sub-account, or somebody's application to become one. */
export default function StaffDetailIntl({ route }: ScreenProps<'staffDetailIntl'>) {
  const t = I18n.t;
  const { item, title } = route.params ?? {};
  useHeader({ title: title || t('Partner.memberDetail') });
  return (
    <Screen>
      {item ? (
        <>
          <Person item={item} />
          <Reason title={t('Partner.applicationReason')} text={item.subSuggestion} />
          {item.processStatus === 'refuse' ? (
            <Reason title={t('Partner.rejectReason')} text={item.masterSuggestion} />
          ) : null}
          {item.processStatus === 'pending' ? <Answers route={route} item={item} /> : null}
        </>
      ) : (
        <Empty
          icon="mystaff"
          title={t('Partner.chooseMember')}
          action={t('Partner.subAccounts')}
          onAction={() => replace('StaffListIntl')}
        />
      )}
    </Screen>
  );
}

function Person({ item: { subUserId, subUserName, processStatus } }: { item: SubAccountRecord }) {
  const t = I18n.t;
  const write = () =>
    openLink(`mailto:${encodeURIComponent(subUserId).replace('%40', '@')}`).catch(() =>
      toast.showCenterTips(t('Partner.noMail'), 3000),
    );
  return (
    <Card>
      <View style={styles.person}>
        <IconTile name="account" size={60} round />
        <View style={styles.words}>
          <Text style={type.header}>{subUserId.replace('@', '\u200B@')}</Text>
          {subUserName ? <Text style={styles.text}>{subUserName}</Text> : null}
          {processStatus === 'refuse' ? (
            <StatusBadge text={t('Partner.rejected')} tone="danger" style={styles.badge} />
          ) : null}
        </View>
        <Press aria-label={t('Partner.writeMail', { account: subUserId })} onPress={write} style={styles.mail}>
          <Iconfont name="email" color={Colors.primary5} />
        </Press>
      </View>
    </Card>
  );
}

const Reason = ({ title, text }: { title: string; text?: string }) => (
  <Card title={title}>
    <Text style={styles.text}>{text || I18n.t('Partner.noReason')}</Text>
  </Card>
);

function Answers({ route, item }: { route: { key: string }; item: SubAccountRecord }) {
  const t = I18n.t;
  const [isRejecting, setRejecting] = useState(false);
  const [reason, setReason] = useState('');
  const request = { ...item, workPostCode: item.workPostCode ?? '' };
  const done = (text: string) => () => {
    toast.showCenterTips(t(text), 2000);
    back(route);
  };
  const approving = useWrite(takeOn, [SUB_ACCOUNTS], done('Partner.memberBound'));
  const rejecting = useWrite(refuse, [SUB_ACCOUNTS], done('Partner.memberRejected'));
  return (
    <>
      <Rows>
        <Row
          title={t('Partner.approve')}
          onPress={() =>
            askToConfirm(t('Partner.approveConfirm', { account: item.subUserId }), () => approving.run(request))
          }
        />
        <Row title={t('Partner.reject')} danger arrow={false} onPress={() => setRejecting(!isRejecting)} />
      </Rows>
      {isRejecting ? (
        <Card>
          <Field label={t('Partner.reason')}>
            <Input
              value={reason}
              onChangeText={setReason}
              placeholder={t('Partner.enterReason')}
              maxLength={255}
              clear
            />
          </Field>
          <Button type="danger" onPress={() => rejecting.run(request, reason)}>
            {t('Partner.rejectNow')}
          </Button>
        </Card>
      ) : null}
      <LoadingModal visible={approving.isBusy || rejecting.isBusy} txt={t('common.pleaseWait2')} />
    </>
  );
}

const styles = StyleSheet.create({
  person: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 2 },
  text: { ...type.text, color: Colors.text2 },
  badge: { alignSelf: 'flex-start' },
  mail: {
    width: size.touch,
    height: size.touch,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: size.touch / 2,
    backgroundColor: Colors.primary1,
  },
});
