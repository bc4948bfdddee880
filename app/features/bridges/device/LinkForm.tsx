import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { goBackToPage } from '#/core/helpers/goBack';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { demandChange } from '../access/belonging';
import { getPykDeviceHostName } from '../access/bridgeNames';
import { bridgesKey } from '../access/useBridge';
import type { OneBridge } from './routes';

type Props = {
  route: { key: string; params: OneBridge };
  title: string;
  /** False while there is nothing to save. */
  canSave: boolean;
  /** False while the user has changed nothing, and there are only proposals to save: Back then doesn't ask. */
  isEdited?: boolean;
  /** Returns whether the form may be saved, and shows what is wrong. */
  check?: () => boolean;
  /** What saving does to the link. */
  risk: string;
  save: () => Promise<void>;
  /** Shown once it is saved. */
  doneText: string;
  children: ReactNode;
};

/**
 * Frames a form with settings of one wireless bridge. Warns before saving that the radio link breaks for a while
 * (`risk`), then returns to the list of bridges. `canSave`: there is something to save, perhaps only proposals.
 * `isEdited`: the user has changed something himself, so Back asks him first.
 */
export function LinkForm({
  route,
  title,
  canSave,
  isEdited = canSave,
  check = () => true,
  risk,
  save,
  doneText,
  children,
}: Props) {
  const t = I18n.t;
  const { network, curDev } = route.params;
  const write = useWrite(
    async () => {
      await demandChange(route.params);
      await save();
      return { savedForm: title, savedText: doneText };
    },
    bridgesKey(network),
    ({ savedForm, savedText }) => {
      toast.showCenterTips(savedText, 1500);
      // All forms of a bridge share this write. If another one has saved, this one stays open with the user's entries.
      if (savedForm === title) goBackToPage(undefined, 'BridgeNetworkDetail');
    },
    { name: `set ${curDev.sn}` },
  );
  useHeader({
    title,
    subtitle: getPykDeviceHostName(curDev),
    onBack: useWayBack(route, isEdited && !write.isBusy),
  });
  const askToSave = () => {
    if (!check()) return;
    ask({
      title: t('netBridgeMng.saveWithBreak'),
      message: risk,
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('netBridgeMng.affirm'), onPress: write.run },
      ],
    });
  };
  return (
    <Screen
      isLocked={write.isBusy}
      foot={
        <View style={styles.foot}>
          {write.isBusy ? <Text style={type.note}>{t('netBridgeMng.savingConfiguration')}</Text> : null}
          <Button type="primary" loading={write.isBusy} disabled={!canSave} onPress={askToSave}>
            {t('netBridgeMng.save')}
          </Button>
        </View>
      }
    >
      {children}
    </Screen>
  );
}

const styles = StyleSheet.create({ foot: { gap: space.s } });
