import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { back, replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { MailButton, PersonCard } from '#/features/company';
import { ownAccount } from '../events/eventCalls';
import type { SubBindRequest } from './partnerCalls';
import {
  addSubAccount,
  refuseApplication,
  SUB_ACCOUNTS_KEY,
  type SubAccountRecord,
  useReadSubAccounts,
} from './subAccounts';

/** Shows a sub-account, or an application to become one, which the user can approve or refuse. */
export default function StaffDetailIntl({ route }: ScreenProps<'staffDetailIntl'>) {
  const t = I18n.t;
  const { item, title } = route.params ?? {};
  useHeader({ title: title || t('Partner.memberDetail') });
  return (
    <Screen>
      {item ? (
        <>
          <Applicant item={item} />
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

const Applicant = ({ item: { subUserId, subUserName, processStatus } }: { item: SubAccountRecord }) => (
  <PersonCard
    name={subUserId}
    note={subUserName}
    badge={
      processStatus === 'refuse' ? (
        <StatusBadge text={I18n.t('Partner.rejected')} tone="danger" style={styles.badge} />
      ) : null
    }
  >
    <MailButton address={subUserId} />
  </PersonCard>
);

const Reason = ({ title, text }: { title: string; text?: string }) => (
  <Card title={title}>
    <Text style={styles.text}>{text || I18n.t('Partner.noReason')}</Text>
  </Card>
);

/**
 * Rows with which the user approves or refuses another user's application to become his sub-account. They disappear
 * once it has been answered elsewhere or withdrawn.
 */
function Answers({ route, item }: { route: { key: string }; item: SubAccountRecord }) {
  const t = I18n.t;
  const { data } = useReadSubAccounts(ownAccount());
  const [isRejecting, setRejecting] = useState(false);
  const [reason, setReason] = useState('');
  const request: SubBindRequest = { ...item, workPostCode: item.workPostCode ?? '' };
  const leaveWith = (text: string) => () => {
    toast.showCenterTips(t(text), 2000);
    back(route);
  };
  const approving = useWrite(addSubAccount, [SUB_ACCOUNTS_KEY], leaveWith('Partner.memberBound'));
  const rejecting = useWrite(refuseApplication, [SUB_ACCOUNTS_KEY], leaveWith('Partner.memberRejected'));
  // The application may have been withdrawn, or answered on another phone.
  if (data && !data.openApplications.some(({ id }) => id === item.id)) return null;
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
            {t('Partner.reject')}
          </Button>
        </Card>
      ) : null}
      <LoadingModal visible={approving.isBusy || rejecting.isBusy} txt={t('common.pleaseWait2')} />
    </>
  );
}

const styles = StyleSheet.create({
  text: { ...type.text, color: Colors.text2 },
  badge: { alignSelf: 'flex-start' },
});
