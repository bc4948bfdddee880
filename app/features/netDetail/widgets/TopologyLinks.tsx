import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { lineOf, radius, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { navigateByName, type RouteName } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { eventRecords, eventRecordType } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogOperation } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { hasSkill } from '#/model/skills/skillNames';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getIpcByFlow } from '#/services/cloud/cameras';
import { callInTenant } from '#/services/cloud/tenants';
import { navigationToRealTopo } from '../networkPage/navigationToRealTopo';

const { monitor } = userLogData;

type Props = { network: NetworkRecord };

const open = (screen: RouteName, params: object) => void navigateByName(screen, params);

const openMap = (network: NetworkRecord) => {
  navigationToRealTopo(network);
  userLogOperation(monitor, monitor.realTopo, network.nimboGroupId);
  trackEvent(eventRecords.realTopo, {}, { network });
};

const openServices = (network: NetworkRecord) =>
  open('SmartSceneBusinessTopo', { network, fromNimbo: true, ...eventRecordType.businessConfigMap });

const openCameras = (network: NetworkRecord) => {
  const { lnid, nimboGroupId } = network;
  network.showFindCameraTips = true;
  void networkStore.updateNetwork({ lnid, showFindCameraTips: true });
  open('FindCamera', { network, fromNimbo: true });
  userLogOperation(monitor, monitor.checkCamera, nimboGroupId);
  trackEvent(eventRecords.checkCamera, {}, { network });
};

/** Whether to show the link to the cameras: the cloud has found some, or the user has switched it on. */
const useCameras = (network: NetworkRecord) => {
  const { lnid, nimboGroupId, skills } = network;
  const maySupportCameras = hasSkill(skills, 'showCamera');
  const isSwitchedOn = useSelector(({ app }: StoreState) => app.ipcSwtichStatus === true);
  const { data, isFetched } = useRead(['cameras', lnid, `${maySupportCameras}`], async () => {
    const reply = maySupportCameras ? await callInTenant(network, () => getIpcByFlow(nimboGroupId)) : undefined;
    return { areFound: !!reply?.success && !!reply.list?.length };
  });
  const areFound = !!data?.areFound;
  useEffect(() => {
    if (maySupportCameras && isFetched) store.dispatch(appActions.setIpcSwtichShow(!areFound));
  }, [maySupportCameras, isFetched, areFound]);
  return maySupportCameras && (areFound || isSwitchedOn);
};

/**
 * Shows links to other views of the network, such as its cameras, at the right edge of its drawing. A link that this
 * network lacks leaves a gap, so that the others keep their places.
 */
export function TopologyLinks({ network }: Props) {
  const hasCameras = useCameras(network);
  // The field is set once the user has opened the cameras: from then on, no tip points at them.
  const showsCameraTip = !network.showFindCameraTips;
  const links = [
    { text: 'NetInfoDetail.realTopo', isShown: hasSkill(network.skills, 'realTopo'), onPress: openMap },
    ...(Constant.isIntlVersion() ? [] : [{ text: 'NetInfoDetail.businessTopo', isShown: true, onPress: openServices }]),
    { text: 'NetInfoDetail.camera', isShown: hasCameras, onPress: openCameras, hasTip: showsCameraTip },
  ];
  return links.map(({ text, isShown, onPress, hasTip }, index) =>
    isShown ? (
      <View key={text} style={[styles.place, { top: 20 + lineOf(50) * index }]}>
        <Press reach={8} onPress={() => onPress(network)} style={styles.link}>
          <Text style={styles.text}>{I18n.t(text)}</Text>
          <Iconfont name="youbian" size={16} color={Colors.primary5} />
        </Press>
        {hasTip ? <Text style={styles.tip}>{I18n.t('NetInfoDetail.clickFindCameraTips')}</Text> : null}
      </View>
    ) : null,
  );
}

const styles = StyleSheet.create({
  // As wide as the room beside the drawing's middle.
  place: { position: 'absolute', right: 0, maxWidth: '36%', alignItems: 'flex-end' },
  link: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 10,
    paddingRight: 4,
    paddingVertical: 4,
    borderTopLeftRadius: radius.full,
    borderBottomLeftRadius: radius.full,
    backgroundColor: Colors.primary1,
  },
  text: { ...type.note, color: Colors.primary5, fontWeight: '600', flexShrink: 1 },
  tip: { ...type.note, maxWidth: 100, paddingTop: 4, paddingRight: 8, textAlign: 'right' },
});
