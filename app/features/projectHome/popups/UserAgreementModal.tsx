import { useEffect, useState } from 'react';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { PublishModal } from '#/components/overlay/PublishModal';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { paragraphsOf, useSignOut } from '#/features/account';
import { exitApp, platformName } from '#/platform/phone';
import { assignUserAgreement, getUserAgreementContent } from '#/services/cloud/agreements';

type Props = {
  visible: boolean;
  /** The user has agreed, and the cloud knows it. */
  onAgreed?: () => void;
  navigation?: unknown;
};

type Agreement = { content: string; version: string };

/**
 * Asks the user to agree to the latest user agreement. If he refuses, the application ends. The dialog opens once the text
 * has been read, or can't be: when the text came later, it would push "Disagree" under the user's finger. It then stays
 * until he has answered.
 */
export function UserAgreementModal({ visible, onAgreed }: Props) {
  const [agreement, setAgreement] = useState<Agreement>();
  const [hasAnswer, setHasAnswer] = useState(false);
  const [isReadingAgain, setReadingAgain] = useState(false);
  const { askToSignOut, wait } = useSignOut();
  const load = async () => {
    const { success, data } = await getUserAgreementContent();
    if (success && data?.content && data.version) setAgreement(data);
    setHasAnswer(true);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each mounting
  useEffect(() => void load(), []);

  const agree = async () => {
    // Without the text the user can't agree: the button then reads it again.
    if (!agreement) {
      setReadingAgain(true);
      await load();
      setReadingAgain(false);
      return;
    }
    const { success } = await assignUserAgreement(true, agreement.version);
    if (success) onAgreed?.();
    else toast.showCenterTips(I18n.t('common.assignFail'));
  };
  const refuse = () => {
    exitApp();
    // An iPhone's application can only end itself in builds with a native module for that. In others it goes on here.
    if (platformName === 'ios') askToSignOut();
  };
  return (
    <>
      <PublishModal
        // The text comes in a new dialog. In the old one it would move the buttons.
        key={agreement ? 'agreement' : 'failure'}
        visible={visible && hasAnswer}
        noticeType="system"
        title={I18n.t('common.userAgreement')}
        content={
          agreement ? paragraphsOf(agreement.content).map(({ text }) => text) : [I18n.t('common.agreementNotRead')]
        }
        buttons={[
          { text: I18n.t('common.disagree'), onPress: refuse },
          { text: I18n.t(agreement ? 'common.agree' : 'common.retry'), onPress: () => void agree() },
        ]}
      />
      <LoadingModal visible={visible && isReadingAgain} />
      {wait}
    </>
  );
}
