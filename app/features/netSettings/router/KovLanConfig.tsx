/*
 * Lets the user give the LAN ports of a router new addresses and masks, and saves all changed
 * ports in one go. The outer component reads the router's lines and hands them to `LanPage`, which
 * holds on to the first answer and keeps one set of edits by port name. On each render it works
 * out from these and the baseline of `useFormBaseline` which ports differ, why they can't be saved
 * and whether the phone's own port moves. `onSave` uses that to stop, to ask first or to write
 * through `saveRouterLans`.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { AddressFields } from '#/components/form/AddressFields';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { space, type } from '#/components/theme';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { refreshNetInfoDetail } from '#/core/helpers/refreshScreens';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { back } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { baseInfoOf } from '#/model/vpn/remoteAccess';
import type { LanConfig } from '#/model/wan/WanConfig';
import { isInside } from '../gateway/lanForm';
import { SaveFoot } from '../gateway/SaveFoot';
import { useVlanRanges } from '../gateway/vlanRanges';
import { changedLans, type LanEdits, lanEditFault } from './lanEdits';
import type { RouterLines } from './routerLines';
import { type FormerRanges, saveRouterLans } from './saveRouterLans';
import { useRouterLines } from './useRouterLines';
import { useVpn } from './useVpn';

type Props = ScreenProps<'KovLanConfig'>;

const headOf = ({ params }: Props['route']) => ({
  title: I18n.t('createNet.configLAN'),
  subtitle: params.network.networkName,
});

/** The addresses of a command-line router in its network, port by port. */
export default function KovLanConfig({ route }: Props) {
  useHeader(headOf(route));
  const query = useRouterLines(route);
  return (
    <ReadingScreen query={query} failure={I18n.t('createNet.lanSetError')}>
      {(lines) => <LanPage route={route} lines={lines} />}
    </ReadingScreen>
  );
}

/**
 * Shows the ports of a router, so that the user can change the address that it has on each of them in the local
 * network.
 */
function LanPage({ route, lines }: { route: Props['route']; lines: RouterLines }) {
  const t = I18n.t;
  const { network } = route.params;
  // Later answers of the query don't reach the page while it is mounted, so the ports and the
  // edits keyed by them stay in step. It also lets the port row compare ports by identity.
  const [openedLines] = useState(lines);
  const { lan, router } = openedLines;
  // Without a port marked as selected the first one opens. A router with no LAN ports gives
  // undefined here, and the address card is left out.
  const [port, setPort] = useState(lan.find(({ isSelected }) => isSelected) ?? lan[0]);
  const [before] = useState<LanEdits>(() =>
    Object.fromEntries(lan.map(({ lanName, name, ip, mask }) => [lanName, { name, ip, mask }])),
  );
  const [edits, setEdits] = useState(before);
  // `base`: what the router may have now, also after a save without an answer.
  const { base, noteTry } = useFormBaseline(edits, before);
  // The addresses that the ports gave out before, kept for another try if saving fails.
  const [formerRanges] = useState<FormerRanges>({});
  // Set by the first press on Save and not reset, so faults stay hidden until then and afterwards
  // follow the typing.
  const [isChecked, setChecked] = useState(false);
  // The baseline's name, address and mask go over the opened ports, so changes are counted from
  // what the router may have and not from what it had at first.
  const seenPorts = lan.map((lanPort) => ({ ...lanPort, ...base[lanPort.lanName] }));
  const changes = changedLans({ lan: seenPorts }, edits);
  const vpn = useVpn(network);
  // Checks only changed ports, but against the opened ones, so the ranges from the opening still
  // count as taken after a try without an answer.
  const fault = lanEditFault(openedLines, changes, vpn?.tunnelIntfAddr, useVlanRanges(network));
  /** The port through which the phone reaches the router. */
  const [phoneLan = ''] = useState(() => lan.find(({ ip }) => ip === router.localIp)?.lanName);
  const oldPhoneLan = base[phoneLan];
  const newPhoneLan = changes[phoneLan];
  /** The router's new address for the phone, if it gets one. */
  const movesTo = newPhoneLan?.ip === oldPhoneLan?.ip ? undefined : newPhoneLan?.ip;
  // True if a port loses the address that the VPN names as DNS. A port with only a new mask
  // doesn't count, and without a VPN the answer is false.
  const movesVpnDns = Object.entries(changes).some(([portName, { ip }]) => {
    const oldIp = base[portName]?.ip;
    return vpn && ip !== oldIp && oldIp === baseInfoOf(vpn).dns;
  });

  const [saveFault, setSaveFault] = useState<string>();
  const save = useWrite(
    async () => {
      // Comes before the write, so that `base` takes in this try even if the router doesn't
      // answer.
      noteTry();
      await saveRouterLans({ network, router, seenPorts, formerRanges }, changes, movesTo);
      if (movesTo) refreshNetInfoDetail(false);
    },
    [],
    () => {
      toast.success(t('createNet.configLANSuccess'));
      back(route);
    },
    { name: `router LAN ${network.lnid}`, setFault: setSaveFault },
  );
  const isChanged = Object.keys(changes).length > 0;
  useHeader({ ...headOf(route), onBack: useWayBack(route, isChanged && !save.isBusy) });

  const onSave = () => {
    setChecked(true);
    if (fault) return;
    if (!movesTo) return save.run();
    const staysInRange = oldPhoneLan && newPhoneLan && isInside(oldPhoneLan.ip, newPhoneLan);
    ask({
      title: t(staysInRange ? 'createNet.changeLan' : 'createNet.moveLan'),
      message: t('createNet.moveLanTip', { address: movesTo }),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('createNet.changeIt'), onPress: () => save.run() },
      ],
    });
  };
  return (
    <Screen
      isLocked={save.isBusy}
      foot={
        <SaveFoot
          fault={(isChecked ? fault : undefined) ?? saveFault}
          note={save.isBusy && movesTo ? t('createNet.movingLan') : undefined}
          isBusy={save.isBusy}
          disabled={!isChanged}
          onSave={onSave}
        />
      }
    >
      <Card>
        <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.ports}>
          {lan.map((lanPort) => (
            <LanPort
              key={lanPort.lanName}
              port={lanPort}
              isChosen={lanPort === port}
              onPress={() => setPort(lanPort)}
            />
          ))}
        </ScrollView>
      </Card>
      {port ? (
        <Card title={port.lanName}>
          <AddressFields
            key={port.lanName}
            // A new address leaves the mask as it is.
            fills={false}
            value={edits[port.lanName] ?? port}
            isChecked={isChecked && port.lanName in changes}
            onChange={({ ip, mask }) => setEdits({ ...edits, [port.lanName]: { name: port.name, ip, mask } })}
          />
        </Card>
      ) : null}
      {isChanged ? <Text style={type.note}>{t('createNet.routerLanNote')}</Text> : null}
      {movesVpnDns ? <Notice text={t('createNet.vpnDnsMoves')} /> : null}
    </Screen>
  );
}

type PortProps = { port: LanConfig; isChosen: boolean; onPress: () => void };

const LanPort = ({ port: { lanName, lineStatus }, isChosen, onPress }: PortProps) => (
  <Press
    role="radio"
    aria-checked={isChosen}
    aria-label={`${lanName}, ${I18n.t(lineStatus ? 'createNet.hasLink' : 'devDetail.noLink')}`}
    onPress={onPress}
    style={[styles.port, isChosen && styles.chosen]}
  >
    <Iconfont name="duankou_shang" size={45} color={lineStatus ? Colors.success5 : Colors.text3} />
    <Text style={[type.text, !lineStatus && styles.free]}>{lanName}</Text>
  </Press>
);

/**
 * Each port has the 5-wide bottom border, transparent until chosen, so choosing one doesn't shift
 * the row.
 */
const styles = StyleSheet.create({
  ports: { gap: space.l },
  port: { alignItems: 'center', paddingBottom: space.xs, borderBottomWidth: 5, borderColor: 'transparent' },
  chosen: { borderColor: Colors.primary5 },
  free: { color: Colors.text2 },
});
