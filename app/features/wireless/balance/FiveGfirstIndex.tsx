import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { PopUp } from '#/components/overlay/PopUp';
import type { Drawing } from '#/components/picture/drawing';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { queryClient, useRead } from '#/core/useRead';
import { mayWrite } from '#/model/share/isShared';
import {
  bandSteeringKey,
  editPriority5GStatus,
  getPriority5GStatus,
  STEERING_OFF,
  STEERING_ON,
  type SteeringStatus,
} from './bandSteering';
import { ImprovementQuestion } from './ImprovementQuestion';
import { SteeringResults } from './SteeringResults';

const picture: Drawing = {
  kind: 'chain',
  links: 'radio',
  nodes: [
    { icon: 'terminal', label: 'picture.client' },
    { icon: 'ap', label: 'utils.wirelessAp' },
  ],
  label: '5 GHz',
};

/**
 * Lets the user choose whether clients that support both bands are moved to 5 GHz, and shows how many use it. Asks him
 * before switching that off.
 */
export default function FiveGfirstIndex({ route }: ScreenProps<'FiveGfirstIndex'>) {
  const t = I18n.t;
  const { network } = route.params;
  useHeader({ title: t('fiveGfirst.fiveGfirstLabel'), subtitle: network.networkName });
  const isReadOnly = mayWrite(network) === false;
  const key = bandSteeringKey(network);
  const statusKey = [...key, 'status'];
  const status = useRead(statusKey, () => getPriority5GStatus(network));
  /** The state that is being saved. */
  const [savingState, setSavingState] = useState<boolean>();
  const [hasSwitched, setSwitched] = useState(false);
  const isSwitchedOn = savingState ?? status.data?.code === STEERING_ON;
  const [isExplained, setExplained] = useState(true);
  const [isAskingToSwitchOff, setAskingToSwitchOff] = useState(false);

  const write = useWrite(async (isOn: boolean) => {
    const { success, msg, isUnanswered } = await editPriority5GStatus(network, isOn);
    if (success) queryClient.setQueryData<SteeringStatus>(statusKey, { code: isOn ? STEERING_ON : STEERING_OFF });
    setSavingState(undefined);
    if (success) return;
    const failure = t('fiveGfirst.switchFiveGFaliHint', { switchTxt: t(isOn ? 'common.on' : 'common.off') });
    toast.showCenterTips(isUnanswered ? msg : sentences(failure, msg), 3000);
  }, key);
  const change = (isOn: boolean) => {
    setAskingToSwitchOff(false);
    setSwitched(true);
    setSavingState(isOn);
    write.run(isOn);
  };
  return (
    <Screen>
      {isReadOnly ? <Notice tone="primary" text={t('projectV2.onlyReadSharedProject')} /> : null}
      <Card>
        <Picture source={picture} />
        {isExplained ? <Text style={type.text}>{t('fiveGfirst.fiveGfirstExplain')}</Text> : null}
        <Press aria-expanded={isExplained} reach={12} onPress={() => setExplained(!isExplained)} style={styles.more}>
          <Text style={styles.word}>{t('fiveGfirst.viewDetail')}</Text>
          <View style={isExplained && styles.turned}>
            <Iconfont name="chevron-down" size={20} color={Colors.primary5} />
          </View>
        </Press>
      </Card>
      <Reading query={status}>
        {() => (
          <Rows>
            <SwitchRow
              title={t('fiveGfirst.fiveGfirstLabel')}
              value={isSwitchedOn}
              loading={write.isBusy}
              disabled={isReadOnly}
              onChange={(isOn) => (isOn ? change(true) : setAskingToSwitchOff(true))}
            />
          </Rows>
        )}
      </Reading>
      {/* The user can only judge what was on before he opened the page. */}
      {isSwitchedOn && !hasSwitched && !isReadOnly ? <ImprovementQuestion network={network} /> : null}
      {isSwitchedOn ? <SteeringResults network={network} isReady={!write.isBusy} /> : null}
      <PopUp
        visible={isAskingToSwitchOff}
        iconName="alert-circle-outline"
        showText={t('fiveGfirst.closeHint')}
        sureText={t('vpnConfig.confirm')}
        calcelText={t('vpnConfig.cannel')}
        isSureCallBack={() => change(false)}
        isCancelCallBack={() => setAskingToSwitchOff(false)}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  more: { flexDirection: 'row', alignSelf: 'center', alignItems: 'center', gap: space.xs },
  word: { ...type.label, color: Colors.primary5 },
  turned: { transform: [{ rotate: '180deg' }] },
});
