/*
 * Keeps the flow settings as a draft and shows them as rows that open one sheet at a time. A
 * sheet's speeds go through `setLineSpeeds` or `setPolicy`, and `apply` either puts the resulting
 * `flowCfg` into the draft or returns the fault, which keeps the sheet open. The rows are worked
 * out from the draft on each render, so a confirmed change shows at once. The draft leaves the
 * page only in `save`.
 */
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
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { CompareTwoObj } from '#/core/helpers/data';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import { labelled, listed } from '#/core/text/phrases';
import type { FlowItem, FlowPolicyItem } from '#/model/scene/config/SceneWorkConfig';
import { HelpButton } from '../HelpButton';
import { SceneQuestionModal } from '../SceneQuestionModal';
import { FlowSheet } from './FlowSheet';
import { type FlowResult, isGuarantee, ratesOf, removePolicy, setLineSpeeds, setPolicy } from './flowPolicies';

/** The sheet that is open: for the line's speeds, for the choice of a business, the help, or for one business. */
type OpenSheet = 'total' | 'choose' | 'template' | { policy: FlowPolicyItem };

const HELP_HEIGHT = 300;

/**
 * Puts the translated kind in brackets before the name, so a Wi-Fi and a wired network of the same
 * name can be told apart. Any `workType` other than 'wireless' counts as wired.
 */
const nameOf = ({ workType, workName }: FlowPolicyItem) =>
  `[${I18n.t(workType === 'wireless' ? 'pageFlowCtrl.wireless' : 'pageFlowCtrl.wired')}] ${workName}`;

/**
 * Lets the user set the speed of the Internet line, and limit or guarantee the speeds of single Wi-Fis and wired
 * networks. Each is set in a sheet of its own; "Save" hands all to the page that has opened this one.
 */
export default function PageFlowCtrl({ route }: ScreenProps<'PageFlowCtrl'>) {
  const t = I18n.t;
  const { network, initialData, checkFlowState, masterType, sceneName, sceneKey } = route.params;
  // The deep copy keeps edits away from `initialData`, which has to stay as it was for the
  // comparison in `useHeader`. It is made once, so later route params don't reset the draft.
  const [item, setItem] = useState(() => structuredClone(initialData));
  const [openSheet, setOpenSheet] = useState<OpenSheet>();
  const { isOpen, workName, flowCfg } = item;
  // The defaults stand in only for missing speeds, in the row and in the sheet. They don't enter
  // the draft by themselves: if the user saves without confirming the sheet, `totalDown` stays
  // undefined and isn't handed over as '1000'.
  const { totalDown = '1000', totalUp = '100', flowUdp } = flowCfg;
  // `flowUdp` lists the Wi-Fis and wired networks. `isLimit` is true for those with a limit or a guarantee.
  const activePolicies = flowUdp.list.filter((policy) => policy.flowCfg.isLimit);
  // With `activePolicies`, this holds each entry of the list exactly once. The row for adding a
  // policy disappears when nothing is left here.
  const inactivePolicies = flowUdp.list.filter((policy) => !policy.flowCfg.isLimit);
  useHeader({
    title: workName,
    subtitle: network.networkName,
    onBack: useWayBack(route, !CompareTwoObj(item, initialData)),
  });

  const close = () => setOpenSheet(undefined);
  // Replaces `flowCfg` as a whole, so callers have to pass a complete one. The other fields, such
  // as `isOpen`, come from the latest draft.
  const setFlow = (flow: FlowItem['flowCfg']) => setItem((current) => ({ ...current, flowCfg: flow }));
  /** Takes over changed settings, or returns what is wrong with them. */
  const apply = (result: FlowResult) => {
    // On a fault the draft stays untouched, and the returned text makes `FlowSheet` show it and
    // stay open. Undefined lets the sheet close.
    if (result.fault === undefined) setFlow(result.flow);
    return result.fault;
  };
  const openPolicy = (policy: FlowPolicyItem) => {
    // This is only a tip: the sheet opens all the same.
    if (policy.needUpdate) toast.showCenterTips(t('pageFlowCtrl.versionTip'));
    setOpenSheet({ policy });
  };
  const save = () => {
    // Speeds were checked when their sheet was confirmed, so nothing is checked again here.
    // Switching `isOpen` off only hides the rows; the speeds in the draft are handed over with it.
    checkFlowState(item);
    back(route);
  };
  const renderHead = (title: string, topic: string) => (
    <View style={styles.head}>
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      <HelpButton network={network} topic={topic} modalHeight={HELP_HEIGHT} />
    </View>
  );
  const isLedByRouter = masterType === 'knet';
  // `openSheet` is a word for the general sheets and an object for a single policy. With no sheet
  // open, its type is 'undefined', so this is undefined too.
  const editedPolicy = typeof openSheet === 'object' ? openSheet.policy : undefined;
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
          <Rows head={renderHead(t('pageFlowCtrl.smartFlowCtrl'), 'allFlow')}>
            <Row
              title={t('pageFlowCtrl.lineFlow')}
              note={listed([
                t('pageFlowCtrl.down', { totalDownEn: totalDown }),
                t('pageFlowCtrl.up', { totalUpEn: totalUp }),
              ])}
              onPress={() => setOpenSheet('total')}
            />
            {isLedByRouter ? (
              <Row
                title={t('pageFlowCtrl.applyFlowModule')}
                value={sceneName}
                onPress={() => setOpenSheet('template')}
              />
            ) : null}
          </Rows>
          {flowUdp.enable ? (
            <Rows
              head={renderHead(t('pageFlowCtrl.customFlowPolicy'), 'udefineFlow')}
              note={flowUdp.list.length ? undefined : t('pageFlowCtrl.noBusiness')}
            >
              {activePolicies.map((policy) => {
                // The unit follows the upload speed only: 50 down and 20 up are joined as 50 / 20,
                // with Mbps once at the end.
                const { downSpeed, upSpeed } = ratesOf(policy);
                // A policy that isn't a guarantee takes the text key `flowGuarantee`, so the key's
                // name doesn't tell which kind it labels.
                const kind = isGuarantee(policy) ? 'guaranteedBandwidth' : 'flowGuarantee';
                return (
                  <Row
                    key={policy.key}
                    title={nameOf(policy)}
                    note={labelled(t(`pageFlowCtrl.${kind}`), `${downSpeed} / ${withUnit(upSpeed, 'Mbps')}`)}
                    onPress={() => openPolicy(policy)}
                  />
                );
              })}
              {inactivePolicies.length ? (
                <Row
                  title={<Text style={styles.add}>{t('pageFlowCtrl.addFlowPolicy')}</Text>}
                  right={<Iconfont name="jia" color={Colors.primary5} />}
                  arrow={false}
                  onPress={() => setOpenSheet('choose')}
                />
              ) : null}
            </Rows>
          ) : null}
        </>
      ) : null}
      {openSheet === 'total' ? (
        <FlowSheet
          title={t('pageFlowCtrl.lineFlow')}
          rates={{ downSpeed: totalDown, upSpeed: totalUp }}
          onConfirm={(rates) => apply(setLineSpeeds(flowCfg, rates))}
          onClose={close}
        />
      ) : null}
      {editedPolicy ? (
        <FlowSheet
          title={editedPolicy.workName}
          rates={ratesOf(editedPolicy)}
          note={t(`pageFlowCtrl.${isGuarantee(editedPolicy) ? 'protectNote' : 'limitNote'}`)}
          onConfirm={(rates) => apply(setPolicy(flowCfg, editedPolicy, rates))}
          onRemove={
            editedPolicy.flowCfg.isLimit
              ? () => {
                  // Removing yields a plain `flowCfg` with no fault to report, so it skips
                  // `apply`. It is offered only for a policy that is already active, not for one
                  // just picked from the list.
                  setFlow(removePolicy(flowCfg, editedPolicy.key));
                  // `FlowSheet` closes itself only after "Confirm", so removing has to close it
                  // here.
                  close();
                }
              : undefined
          }
          onClose={close}
        />
      ) : null}
      <ModalSheet
        isOpen={openSheet === 'choose'}
        position="bottom"
        label={t('pageFlowCtrl.addFlowPolicy')}
        onDismiss={close}
      >
        <OptionList
          title={t('pageFlowCtrl.addFlowPolicy')}
          options={inactivePolicies.map((policy) => ({
            key: policy.key,
            label: nameOf(policy),
            // This replaces 'choose' with the policy in one state change, so the list closes as
            // the speed sheet opens.
            onPress: () => openPolicy(policy),
          }))}
          cancel={{ label: t('common.cancel'), onPress: close }}
        />
      </ModalSheet>
      <SceneQuestionModal
        network={network}
        questionModal={openSheet === 'template' ? `flowTemp_${sceneKey}` : ''}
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
