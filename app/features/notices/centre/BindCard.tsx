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

/** A message about partners or staff. Requests can be answered here. */
export function BindCard({ message, onJoined }: Props) {
  const t = I18n.t;
  const isAuth = Constant.isIntlVersion() && message.msgType === 'AuthProviderRequest';
  const accepting = useWrite(
    async (level?: ProviderLevel) => {
      const { nimboAuth } = store.getState().app;
      await acceptRequest(message, level);
      // Asks for the user's name wherever he is by now, because it isn't asked for again.
      if (message.msgType === 'BindMemberRequest' && isCurrentLogin(nimboAuth)) onJoined();
    },
    [BINDINGS_KEY],
  );
  const rejecting = useWrite(rejectRequest, [BINDINGS_KEY]);
  const { run: onHaveReadPress } = useWrite(() => setReadBindMsg(message.id), [BINDINGS_KEY]);
  const isBusy = accepting.isBusy || rejecting.isBusy;

  const membership = useMembership();
  // Owners can't leave: the cloud refuses it.
  const leaves =
    message.msgType === 'BindMemberRequest' && hasCompanyRole(membership) && membership.teamMember?.teamRole !== Owner;
  const onPassBindPress = () => {
    trackEvent(eventRecords.evAcceptBind);
    if (!isAuth) {
      const risk = leaves ? t('userBind.joinLeaves', { name: membership.team?.teamName }) : undefined;
      return askToConfirm(risk, () => accepting.run());
    }
    askProviderLevel((level) => {
      trackEvent(eventRecords.evSalesAuthPass);
      accepting.run(level);
    });
  };
  const onShowPopUpPress = () =>
    ask({
      title: t('common.notice'),
      message: rejectTip(message),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        {
          text: t('common.confirm'),
          onPress: () => {
            trackEvent(eventRecords.evRejectBind);
            rejecting.run(message);
          },
        },
      ],
    });

  const line = senderLine(message);
  const company = companyLine(message);
  const head = (
    <View style={styles.words}>
      <MessageHead
        title={message.title}
        time={message.createTime}
        unread={isUnread(message)}
        onRead={onHaveReadPress}
      />
      {line ? <Text style={type.text}>{line}</Text> : null}
      {company ? <Text style={type.text}>{company}</Text> : null}
      {isOpenRequest(message) ? null : <Text style={type.note}>{stateOf(message)}</Text>}
    </View>
  );
  return (
    <Rows head={head}>
      {isOpenRequest(message) ? (
        <>
          <Row
            title={<Text style={styles.accept}>{t('userBind.bindAccept')}</Text>}
            right={isBusy ? <ActivityIndicator size="small" /> : undefined}
            disabled={isBusy}
            onPress={onPassBindPress}
          />
          <Row
            title={<Text style={styles.reject}>{t('userBind.bindReject')}</Text>}
            disabled={isBusy}
            onPress={onShowPopUpPress}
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
