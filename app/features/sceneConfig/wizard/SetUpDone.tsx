/*
 * Shows a closing message with the network's name, and below it whatever the caller passes as
 * children. There are two ways out: the button runs `openNetwork`, while the header's "Back" and
 * the device's back button share `leave`. That is either `openNetwork` or `goHome`, so neither of
 * them simply returns to the previous page of the wizard.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { RING_SIZE } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { goBackToPage } from '#/core/helpers/goBack';
import { useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { openProject } from '#/features/createNet';
import type { NetworkParams } from '#/model/store/NetworkTarget';

type Props = NetworkParams & {
  /** What was done. */
  text: string;
  /**
   * A further line below the network's name; if it is missing or empty, no line is drawn.
   */
  note?: string;
  /** "Back" leads to the network's page instead of the home screen. */
  staysAtNetwork?: boolean;
  children?: ReactNode;
};

const goHome = () => goBackToPage(undefined, 'HomeTabs');

/**
 * Says that the devices are set up. The button leads to the network's page. "Back" leads to the home screen, or also to
 * the network's page if `staysAtNetwork` is set.
 */
export function SetUpDone({ network, fromNimbo = true, text, note, staysAtNetwork, children }: Props) {
  // `fromNimbo` counts as true if the caller leaves it out, and is passed on when the network's
  // page opens.
  const openNetwork = () => openProject(network, fromNimbo);
  // Chosen anew in each render, so the target follows `staysAtNetwork`.
  const leave = staysAtNetwork ? openNetwork : goHome;
  useHeader({ title: I18n.t('sceneSetSuccess.confSuccess'), onBack: leave });
  // Needs the same function as the header's `onBack`; with another one, the two ways back would
  // lead to different places.
  useBackButton(leave);
  return (
    <Screen
      foot={
        <Button type="primary" onPress={openNetwork}>
          {I18n.t('pageSceneSetResult.viewNetDetail')}
        </Button>
      }
    >
      <Card>
        <View role="status" style={styles.done}>
          <Iconfont name="chenggong" size={RING_SIZE} color={Colors.success5} />
          <View style={styles.words}>
            <Text role="heading" style={styles.title}>
              {text}
            </Text>
            <Text style={styles.text}>{network.networkName}</Text>
            {note ? <Text style={styles.text}>{note}</Text> : null}
          </View>
        </View>
      </Card>
      {children}
    </Screen>
  );
}

/**
 * In `text`, the colour and alignment follow the spread of `type.text`, because later keys win;
 * placed before it, they could be overridden by the theme's values.
 */
const styles = StyleSheet.create({
  done: { alignItems: 'center', gap: space.xl, paddingVertical: space.l },
  words: { alignItems: 'center', gap: 6 },
  title: { ...type.title, textAlign: 'center' },
  text: { ...type.text, color: Colors.text2, textAlign: 'center' },
});
