import type { ReactNode } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Screen } from '#/components/screen/Screen';
import { Verdict } from '#/components/screen/Verdict';
import { goBackToPage } from '#/core/helpers/goBack';
import { useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { openProject } from '#/features/createNet';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Props = {
  network: NetworkRecord;
  fromNimbo?: boolean;
  /** What was done. */
  text: string;
  note?: string;
  /** The way back leads to the network's page, and not to the home. */
  staysAtNetwork?: boolean;
  children?: ReactNode;
};

const goHome = () => goBackToPage(undefined, 'HomeTabs');

/** Everything that was sent to the devices works; the way on is the network's page. */
export function SetUpDone({ network, fromNimbo = true, text, note, staysAtNetwork, children }: Props) {
  const openNetwork = () => openProject(network, fromNimbo);
  const leave = staysAtNetwork ? openNetwork : goHome;
  useHeader({ title: I18n.t('sceneSetSuccess.confSuccess'), onBack: leave });
  useBackButton(leave);
  return (
    <Screen
      centred={!children}
      foot={
        <Button type="primary" onPress={openNetwork}>
          {I18n.t('pageSceneSetResult.viewNetDetail')}
        </Button>
      }
    >
      <Verdict tone="success" title={text} text={network.networkName} note={note} />
      {children}
    </Screen>
  );
}
