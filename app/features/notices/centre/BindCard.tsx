import { StyleSheet, Text, View } from 'react-native';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { ask } from '#/components/overlay/ask';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { Owner } from '#/core/helpers/roles';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { hasCompanyRole, type ProviderLevel, useMembership } from '#/features/company';
import { setReadBindMsg } from '#/services/cloud/customerBind';
import { acceptRequest, rejectRequest } from './answerRequest';
import { askProviderLevel } from './askProviderLevel';
import { type BindMessage, companyLine, isOpenRequest, isUnread, rejectTip, senderLine, stateOf } from './bindMessage';
import { MessageHead } from './MessageHead';

export const BINDINGS_KEY = 'binding messages';

type Props = {
  message: BindMessage;
  /** The user has joined a company. */
  onJoined: () => void;
};

/**
 * Shows a message about partners or staff. If it is a request, such as an invitation to a company, the user accepts or
 * rejects it here. `onJoined` is called once he has joined a company.
 */
export function BindCard({ message, onJoined }: Props) {
  const t = I18n.t;
  const needsLevel = Constant.isIntlVersion() && message.msgType === 'AuthProviderRequest';
  const accept = useWrite(
    async (level?: ProviderLevel) => {
      const { nimboAuth } = store.getState().app;
      await acceptRequest(message, level);
      // This asks for the user's name, even if he has left the page: nothing asks for it later.
      if (message.msgType === 'BindMemberRequest' && isCurrentLogin(nimboAuth)) onJoined();
    },
    [BINDINGS_KEY],
  );
  const reject = useWrite(rejectRequest, [BINDINGS_KEY]);
  const { run: markAsRead } = useWrite(() => setReadBindMsg(message.id), [BINDINGS_KEY]);
  const isBusy = accept.isBusy || reject.isBusy;

  const membership = useMembership();
  // An owner isn't warned that he leaves his company: the cloud doesn't let him.
  const mustLeaveCompany =
    message.msgType === 'BindMemberRequest' && hasCompanyRole(membership) && membership.teamMember?.teamRole !== Owner;
  const askToAccept = () => {
    trackEvent(eventRecords.evAcceptBind);
    if (!needsLevel) {
      const risk = mustLeaveCompany ? t('userBind.joinLeaves', { name: membership.team?.teamName }) : undefined;
      return askToConfirm(risk, () => accept.run());
    }
    askProviderLevel((level) => {
      trackEvent(eventRecords.evSalesAuthPass);
      accept.run(level);
    });
  };
  const askToReject = () =>
    ask({
      title: t('common.notice'),
      message: rejectTip(message),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        {
          text: t('common.confirm'),
          onPress: () => {
            trackEvent(eventRecords.evRejectBind);
            reject.run(message);
          },
        },
      ],
    });

  const isOpen = isOpenRequest(message);
  const senderText = senderLine(message);
  const companyText = companyLine(message);
  const head = (
    <View style={styles.words}>
      <MessageHead title={message.title} time={message.createTime} unread={isUnread(message)} onRead={markAsRead} />
      {senderText ? <Text style={type.text}>{senderText}</Text> : null}
      {companyText ? <Text style={type.text}>{companyText}</Text> : null}
      {isOpen ? null : <Text style={type.note}>{stateOf(message)}</Text>}
    </View>
  );
  return (
    <Rows head={head}>
      {isOpen ? (
        <>
          <Row
            title={<Text style={styles.accept}>{t('userBind.bindAccept')}</Text>}
            right={isBusy ? <ActivityIndicator size="small" /> : undefined}
            disabled={isBusy}
            onPress={askToAccept}
          />
          <Row
            title={<Text style={styles.reject}>{t('userBind.bindReject')}</Text>}
            disabled={isBusy}
            onPress={askToReject}
          />
        </>
      ) : null}
    </Rows>
  );
}

const styles = StyleSheet.create({
  words: { gap: space.xs },
  accept: { ...type.name, color: Colors.primary5 },
  reject: { ...type.row, color: Colors.text2 },
});
