import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { OptionList } from '#/components/overlay/OptionList';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import { labelled, listed } from '#/core/text/phrases';
import type { FlowItem, FlowPolicyItem } from '#/model/scene/config/SceneWorkConfig';
import { HelpButton } from '../HelpButton';
import { SceneQuestionModal } from '../SceneQuestionModal';
import { FlowSheet } from './FlowSheet';
import { isGuarantee, ratesOf, removePolicy, setPolicy, setTotal } from './flowPolicies';

type Opened = 'total' | 'choose' | 'template' | { policy: FlowPolicyItem };

const HELP_HEIGHT = 300;

const nameOf = ({ workType, workName }: FlowPolicyItem) =>
  `[${I18n.t(workType === 'wireless' ? 'pageFlowCtrl.wireless' : 'pageFlowCtrl.wired')}] ${workName}`;

/** Sets how a network shares its Internet line: the speed of the line, and what single businesses get of it. */
export default function PageFlowCtrl({ route }: ScreenProps<'PageFlowCtrl'>) {
  const t = I18n.t;
  const { network, initialData, checkFlowState, masterType, sceneName, sceneKey } = route.params;
  const [item, setItem] = useState(() => structuredClone(initialData));
  const [opened, setOpened] = useState<Opened>();
  const { isOpen, workName, flowCfg } = item;
  const { totalDown = '1000', totalUp = '100', flowUdp } = flowCfg;
  const policies = flowUdp.list.filter((otherPolicy) => otherPolicy.flowCfg.isLimit);
  const otherPolicies = flowUdp.list.filter((otherPolicy) => !otherPolicy.flowCfg.isLimit);
  useHeader({ title: workName, subtitle: network.networkName });

  const close = () => setOpened(undefined);
  const setFlow = (flow: FlowItem['flowCfg']) => setItem((current) => ({ ...current, flowCfg: flow }));
  const apply = (changed: ReturnType<typeof setTotal>) => {
    if (changed.fault === undefined) setFlow(changed.flow);
    return changed.fault;
  };
  const edit = (policy: FlowPolicyItem) => {
    if (policy.needUpdate) toast.showCenterTips(t('pageFlowCtrl.versionTip'));
    setOpened({ policy });
  };
  const save = () => {
    checkFlowState(item);
    back(route);
  };
  const head = (title: string, topic: string) => (
    <View style={styles.head}>
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      <HelpButton network={network} topic={topic} modalHeight={HELP_HEIGHT} />
    </View>
  );
  const policy = typeof opened === 'object' ? opened.policy : undefined;
  return (
    <Screen
      foot={
        <Button type="primary" onPress={save}>
          {t('pageFlowCtrl.saveSetting')}
        </Button>
      }
    >
      <Rows>
        <SwitchRow title={workName} value={isOpen} onChange={(isOn) => setItem({ ...item, isOpen: isOn })} />
      </Rows>
      {isOpen ? (
        <>
          <Rows head={head(t('pageFlowCtrl.smartFlowCtrl'), 'allFlow')}>
            <Row
              title={t('pageFlowCtrl.lineFlow')}
              note={listed([
                t('pageFlowCtrl.down', { totalDownEn: totalDown }),
                t('pageFlowCtrl.up', { totalUpEn: totalUp }),
              ])}
              onPress={() => setOpened('total')}
            />
            {masterType === 'knet' ? (
              <Row title={t('pageFlowCtrl.applyFlowModule')} value={sceneName} onPress={() => setOpened('template')} />
            ) : null}
          </Rows>
          {flowUdp.enable ? (
            <Rows
              head={head(t('pageFlowCtrl.customFlowPolicy'), 'udefineFlow')}
              note={flowUdp.list.length ? undefined : t('pageFlowCtrl.noBusiness')}
            >
              {policies.map((otherPolicy) => {
                const { downSpeed, upSpeed } = ratesOf(otherPolicy);
                const kind = isGuarantee(otherPolicy) ? 'guaranteedBandwidth' : 'flowGuarantee';
                return (
                  <Row
                    key={otherPolicy.key}
                    title={nameOf(otherPolicy)}
                    note={labelled(t(`pageFlowCtrl.${kind}`), `${downSpeed} / ${withUnit(upSpeed, 'Mbps')}`)}
                    onPress={() => edit(otherPolicy)}
                  />
                );
              })}
              {otherPolicies.length ? (
                <Row
                  title={<Text style={styles.add}>{t('pageFlowCtrl.addFlowPolicy')}</Text>}
                  right={<Iconfont name="jia" color={Colors.primary5} />}
                  arrow={false}
                  onPress={() => setOpened('choose')}
                />
              ) : null}
            </Rows>
          ) : null}
        </>
      ) : null}
      {opened === 'total' ? (
        <FlowSheet
          title={t('pageFlowCtrl.lineFlow')}
          rates={{ downSpeed: totalDown, upSpeed: totalUp }}
          onConfirm={(rates) => apply(setTotal(flowCfg, rates))}
          onClose={close}
        />
      ) : null}
      {policy ? (
        <FlowSheet
          title={policy.workName}
          rates={ratesOf(policy)}
          note={t(`pageFlowCtrl.${isGuarantee(policy) ? 'protectNote' : 'limitNote'}`)}
          onConfirm={(rates) => apply(setPolicy(flowCfg, policy, rates))}
          onRemove={
            policy.flowCfg.isLimit
              ? () => {
                  setFlow(removePolicy(flowCfg, policy.key));
                  close();
                }
              : undefined
          }
          onClose={close}
        />
      ) : null}
      <ModalSheet
        isOpen={opened === 'choose'}
        position="bottom"
        label={t('pageFlowCtrl.addFlowPolicy')}
        onDismiss={close}
      >
        <OptionList
          title={t('pageFlowCtrl.addFlowPolicy')}
          options={otherPolicies.map((otherPolicy) => ({
            key: otherPolicy.key,
            label: nameOf(otherPolicy),
            onPress: () => edit(otherPolicy),
          }))}
          cancel={{ label: t('common.cancel'), onPress: close }}
        />
      </ModalSheet>
      <SceneQuestionModal
        network={network}
        questionModal={opened === 'template' ? `flowTemp_${sceneKey}` : ''}
        modalHeight={HELP_HEIGHT}
        onClosed={close}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center' },
  title: { ...type.header, flex: 1 },
  add: { ...type.row, color: Colors.primary5 },
});
