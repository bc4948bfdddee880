/*
 * Edits a copy of a wired network together with the marks on the ports, and compares both with
 * what was opened to decide whether there is anything to save. A press on "Save" passes through
 * the offer of addresses for a new VLAN, the check for faults and a question to the user before
 * `saveWired` writes. The draft belongs to the page, so a deletion that stopped halfway counts
 * here, too. Notices below the fields tell what the chosen VLAN brings with it.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { BoundOnlyNotice } from '#/components/network/BoundOnlyNotice';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { askToSave } from '#/components/overlay/askToConfirm';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import type { Unsaved } from '#/components/screen/useWayBack';
import { space, type } from '#/components/theme';
import { isHalfMade } from '#/core/changes/runStepsAndReport';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import type { Routes } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import {
  CheckedField,
  MovedNotice,
  PortFields,
  type PortMarks,
  usePorts,
  vlanQuestionFor,
} from '#/features/sceneConfig';
import { GUEST_WLAN_ID, nameOfBusiness, withVlan } from '#/model/scene/config/initNewItem';
import { portMarkOf } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { planKey } from '../area/readPlan';
import { hasSent } from '../area/saveWifi';
import { usePoolOffer } from '../area/usePoolOffer';
import { VlanIpRangeInput } from '../area/VlanIpRangeInput';
import { markedPortsOf } from './ownPorts';
import type { readMemberPorts } from './readPorts';
import { type Draft, faultOfWired, saveWired } from './saveWired';

type Props = {
  params: Routes['SmartSceneLineNetConfig'];
  situation: Awaited<ReturnType<typeof readMemberPorts>>;
  /**
   * Filled in place by the writes, so it must be the same object on every render.
   */
  draft: Draft;
  /** The name of the form's write. Saving and deleting share it, so that only one runs at a time. */
  name: string;
  onDone: (startSetTime: number) => void;
  /** Called with what leaving the form would lose. */
  onEdit: (unsaved: Unsaved) => void;
};

/**
 * Tells whether another wired network may take a VLAN's addresses. If wired networks use the VLAN already, it may not.
 */
const isOffered = ({ networkType = '' }) => !/^(ALL|WIRED)$/.test(networkType);

/** Returns the business for the form, without unmanaged devices that are no longer there. */
const withoutMissingDevices = (item: SceneBusinessItem, { virtualDevList }: Props['situation']): SceneBusinessItem => ({
  ...structuredClone(item),
  isOpen: true,
  virtualDevSelected: (item.virtualDevSelected ?? []).filter(
    ({ nodeSn }) => !virtualDevList || virtualDevList.some((node) => node.nodeSn === nodeSn),
  ),
});

/**
 * Lets the user edit a wired network's name, ports, VLAN and addresses, and saves them unless they conflict with other
 * networks. `situation`: the network's ports and what uses them. `draft`: how far the last try to save has come.
 */
export function WiredForm({ params, situation, draft, name, onDone, onEdit }: Props) {
  const t = I18n.t;
  const { network, fromNimbo = true, isEdit, initState, allItemList, networkVlanDhcpList, wanVlanList } = params;
  const { loqDevList, gateWayInfo, vuLinkTlDevPorts } = situation;
  // Computed once and kept as the yardstick for changes. It is already without the missing
  // devices, so dropping those doesn't count as an edit by the user.
  const [itemBefore] = useState(() => withoutMissingDevices(initState, situation));
  const [item, setItem] = useState(itemBefore);
  // `withVlan` runs first and adapts the item to the VLAN, and the given fields are laid over it.
  // So a caller that passes both a VLAN and addresses gets exactly those addresses.
  const change = (fields: Partial<SceneBusinessItem>) =>
    setItem((current) => ({ ...withVlan(current, fields.vlan ?? current.vlan), ...fields }));
  // Without switches, the gateway is the device whose ports are offered. With neither, the list is
  // empty.
  const gwDevList = gateWayInfo ? [gateWayInfo] : [];
  const ports = usePorts(item, situation, loqDevList.length ? loqDevList : gwDevList);
  // Leaves out the VLANs whose addresses wired networks use already, so they aren't offered again.
  // An entry without `networkType` stays in.
  const poolParams = { ...params, networkVlanDhcpList: networkVlanDhcpList.filter(isOffered) };
  const poolOffer = usePoolOffer(poolParams, item, change);
  /** The values of the form, as JSON. */
  const values = JSON.stringify([item, ports.marks]);
  // The last values known to be saved, at first those with which the form opened.
  const savedValues = useRef(values);
  const save = useWrite(
    async () => {
      const portChange = { before: situation, after: ports.marks };
      const startedAt = await saveWired(params, item, portChange, wanVlanList, draft);
      // These are the values of the render in which the save began, the same that were sent. A
      // failed save doesn't get here, so the form stays unsaved.
      savedValues.current = values;
      return startedAt;
    },
    planKey(network),
    onDone,
    { name },
  );

  // `draft` changes without a render of its own. It is read again here when the end of a write
  // renders the form.
  const unsaved = !save.isBusy && (isHalfMade(draft) ? 'halfMade' : values !== savedValues.current);
  useEffect(() => onEdit(unsaved), [unsaved, onEdit]);

  // Makes a comparable string of the ports that carry this network's mark. Sorting makes the order
  // irrelevant: "b, a" and "a, b" both become "a,b". Marks of other networks don't count.
  const ownPortsIn = (marks: PortMarks) => [...markedPortsOf(marks, portMarkOf(itemBefore))].sort().join();
  const arePortsUnchanged = ownPortsIn(situation) === ownPortsIn(ports.marks);
  // After a try that has sent something, "Save" stays enabled even if the user restores all the
  // old values. Otherwise he couldn't take back a half-made change, such as a new VLAN that was
  // created before the ports failed.
  const hasNothingToSave = JSON.stringify(item) === JSON.stringify(itemBefore) && arePortsUnchanged && !hasSent(draft);
  const findFault = () => {
    // The network's entry in the full list, which can differ from the edited copy. A new network
    // that isn't in the list gives `undefined`.
    const currentBusiness = allItemList.find(({ key }) => key === item.key);
    const fault = faultOfWired(item, networkVlanDhcpList, allItemList, currentBusiness, wanVlanList);
    if (fault) return fault;
    // Unmanaged devices come with their ports, on whatever device.
    const hasPort = markedPortsOf(ports.marks, portMarkOf(itemBefore)).size > 0;
    // A port is demanded only where the user could be expected to choose one: not if some ports
    // are hidden from him, and not if he edits a network and leaves its ports alone. So a network
    // without ports can still be renamed.
    if (hasPort || ports.hasHiddenPorts || (isEdit && arePortsUnchanged)) return undefined;
    return t(`pageSceneLineNetItem.${ports.canChoose ? 'atLeastOnePort' : 'pleaseSelectDevice'}`);
  };
  const pressSave = () => {
    // If the user has just entered another VLAN, he first decides on its addresses.
    if (poolOffer.isAsking() || poolOffer.offer(item.vlan)) return;
    trackEvent(eventRecords.evClickSaveSmartSceneLineItem, { isEdit }, { network });
    // Comes after the offer of addresses, because the answer to it can change the addresses that
    // are checked here.
    const fault = findFault();
    if (fault) return toast.showCenterTips(fault, 2000);
    // A new network has no VLAN before, so `undefined` is passed, though `initState` does hold a
    // suggested one.
    askToSave(vlanQuestionFor(item, isEdit ? initState : undefined, wanVlanList), save.run);
  };
  const lookOnly = lookOnlyNote(network);
  // When adding, "Save" is enabled from the start, as the suggested values are worth saving
  // unchanged. When editing, it waits for a change. With `onlyRead` there is no foot at all, not
  // even a note.
  return (
    <Screen
      isLocked={save.isBusy}
      isReadOnly={params.onlyRead || !!lookOnly}
      foot={
        params.onlyRead
          ? undefined
          : (lookOnly ?? (
              <View style={styles.foot}>
                {isEdit && hasNothingToSave ? null : <BoundOnlyNotice network={network} />}
                <Text style={type.note}>{t('NetSceneSmart.wiredEffect')}</Text>
                <Button type="primary" loading={save.isBusy} disabled={isEdit && hasNothingToSave} onPress={pressSave}>
                  {t('common.save')}
                </Button>
              </View>
            ))
      }
    >
      <Card>
        <CheckedField
          label={t('pageSceneWirelessItem.remarkName')}
          required
          value={item.workName}
          rule="aliasName"
          onChangeText={(workName) => change({ workName })}
          placeholder={t('pageSceneWirelessItem.remarkNetName')}
        />
      </Card>
      <PortFields
        {...{ ports, network, fromNimbo, allItemList, gwDevList, vuLinkTlDevPorts }}
        workName={item.workName}
        hasTopoSuccess={params.hasTopoSuccess}
        virtualDevList={situation.virtualDevList ?? item.virtualDevSelected}
      />
      <VlanIpRangeInput
        value={item}
        onChange={change}
        onEndEditingVlan={poolOffer.offer}
        canSetDhcpPosition={params.canSetDhcpPostion}
      />
      <MovedNotice before={isEdit ? initState : undefined} item={item} />
      {!isEdit || item.vlan !== initState.vlan ? <JoinedNotices item={item} allBusinesses={allItemList} /> : null}
    </Screen>
  );
}

type JoinedProps = { item: SceneBusinessItem; allBusinesses: SceneBusinessItem[] };

/** Says what the Wi-Fis in its new VLAN mean for a wired network: guests may use it, or its speed is limited. */
function JoinedNotices({ item: { vlan, workName }, allBusinesses }: JoinedProps) {
  // Say VLAN 20 has the Wi-Fis "Guests", with a speed limit, and "Staff", without one. Then both
  // notices appear: the first names the wired network, the second only "Guests". With no Wi-Fi in
  // the VLAN, nothing is shown.
  const wifis = allBusinesses.filter((business) => business.workType === 'wireless' && business.vlan === vlan);
  const hasGuests = wifis.some(({ wireCfg }) => wireCfg.wlanId === GUEST_WLAN_ID);
  // Both flags are needed: a limit that is set up but switched off doesn't slow anyone down.
  const limitedWifis = wifis.filter(({ flowCfg }) => flowCfg.enable && flowCfg.isLimit);
  const names = listed(limitedWifis.map(nameOfBusiness));
  return (
    <>
      {hasGuests ? <Notice text={I18n.t('NetSceneSmart.guestsJoin', { vlan, names: workName })} /> : null}
      {limitedWifis.length ? <Notice text={I18n.t('NetSceneSmart.joinsLimited', { vlan, names })} /> : null}
    </>
  );
}

const styles = StyleSheet.create({ foot: { gap: space.m } });
