import { Fragment } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Switch } from '#/components/kit/Switch';
import { getImage } from '#/components/picture/getImage';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { LateNotice } from '#/components/screen/LateNotice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { FunctionIntroBlock } from '#/components/switch/FunctionIntroBlock';
import { type ShownSlot, SwitchPortPicker } from '#/components/switch/PortPickers';
import { space, type } from '#/components/theme';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { ShownPort, ShownSocket } from '#/model/switch/panelRows';
import { isSetMediaType } from '#/model/switch/portRules';
import { isPort, type PanelSocket } from '#/services/switch/SwitchPort';
import type { SnoopSwitch } from './snooping';
import { useLeaveWhenCanceled } from './useLeaveWhenCanceled';
import { useSnoopSwitches } from './useSnoopSwitches';

/** Returns the panel with these ports marked. */
const withMarks = (panel: ShownSlot[], markedPorts: number[]): ShownSlot[] => {
  const mark = (socket: ShownSocket): ShownSocket => {
    if (!isPort(socket as PanelSocket)) return socket;
    const port = socket as ShownPort;
    return { ...port, isCheck: markedPorts.includes(port.port) };
  };
  return panel.map((slot) => ({ ...slot, data: slot.data.map((row) => row.map(mark)) }));
};

/**
 * Returns what is said below a switch in the list: that its firmware is too old, or its last error. Nothing if it's
 * offline, which the list shows anyway.
 */
const noteOf = ({ isOnline, isSupported, errorMsg }: SnoopSwitch) => {
  if (!isOnline) return undefined;
  return isSupported ? errorMsg : I18n.t('NetDevDhcpSnooping.devVersionUnsupport');
};

/**
 * Lists the switches of a network with their DHCP snooping: DHCP servers may then answer only from ports that the user
 * trusts, so that a foreign router can't give addresses. He turns it on or off at one switch or all, chooses the
 * trusted ports on a picture of each switch, and saves these. A user who may only look sees a note in place of "Save"
 * (`lookOnly`).
 */
export default function DhcpSnooping({ route }: ScreenProps<'DhcpSnooping'>) {
  const t = I18n.t;
  const { network, fromNimbo, isShowPort = true, openDevice } = route.params;
  const snooping = useSnoopSwitches(route.params);
  const { query, isRead, switches, readySwitches, isAnyOn, isShownOn, isWritingTo } = snooping;
  const { portsToTrust, isEdited, isBusy, lookOnly } = snooping;
  useLeaveWhenCanceled(query, route);
  /** Whether it isn't known if any switch has it on: some couldn't be read, and the others have it off. */
  const isUnknown = !isAnyOn && switches.some(({ isUnread }) => isUnread);
  const isLocked = isBusy || !!lookOnly;
  /** The names of the switches behind which nothing gets an address, because they trust no port. */
  const namesWithoutTrust = switches
    .filter(snooping.lacksTrustedPort)
    .map(({ device }) => transformDeviceInfo(device).devname);
  useHeader({
    title: t('NetDevDhcpSnooping.title'),
    subtitle: network.networkName,
    onBack: useWayBack(route, isEdited && !isLocked),
  });

  /** Trusts the pressed port or no longer does so, until it is saved. Says why if the port can't be set. */
  const press = (snoopSwitch: SnoopSwitch, port: ShownPort) => {
    const media = isSetMediaType(port, t('switch.switchPortEnableSnoopingTips'));
    if (!media.success) return toast.showCenterTips(media.msg);
    if (port.uplink) return toast.showCenterTips(t('NetDevDhcpSnooping.uplinkTrusted'));
    snooping.toggle(snoopSwitch, port);
  };
  /**
   * Returns what stands beside a switch in the list: a control that turns its DHCP snooping on and off, or a button
   * that reads the switch again if that failed. Returns undefined if the switch can't be set.
   */
  const controlFor = (snoopSwitch: SnoopSwitch) => {
    if (snoopSwitch.isUnread)
      return (
        <Button size="middle" disabled={isBusy} onPress={() => snooping.retry(snoopSwitch)}>
          {t('NetDevLoopSwitch.retrieve')}
        </Button>
      );
    if (!snoopSwitch.state) return undefined;
    return (
      <Switch
        value={isShownOn(snoopSwitch)}
        loading={isWritingTo(snoopSwitch)}
        disabled={isLocked && !isWritingTo(snoopSwitch)}
        onChange={(enable) => snooping.turn([snoopSwitch], enable)}
      />
    );
  };

  /** Returns the ports of a switch, on which the user chooses the trusted ones. */
  const portsOf = (snoopSwitch: SnoopSwitch) =>
    snoopSwitch.panel.length ? (
      <SwitchPortPicker
        style={styles.ports}
        slots={withMarks(snoopSwitch.panel, portsToTrust(snoopSwitch))}
        selAlias={isLocked ? undefined : (port) => press(snoopSwitch, port)}
        titleText={t('NetDevDhcpSnooping.plsChooseTrustPort')}
        fromNimbo={fromNimbo}
      />
    ) : (
      <View style={styles.loading}>
        <Skeleton kind="block" bare />
      </View>
    );

  return (
    <Screen
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
      foot={
        lookOnly ??
        (isEdited ? (
          <Button type="primary" loading={snooping.isWriting} onPress={snooping.save}>
            {t('common.save')}
          </Button>
        ) : undefined)
      }
    >
      <Reading
        query={query}
        failure={t('NetDevDhcpSnooping.notRead')}
        isEmpty={(foundSwitches) => !foundSwitches.length && isRead}
        empty={
          <Empty
            icon="switch_new"
            title={t('scene.dhcpSnoopingNoSwitch')}
            action={t('NetDevDhcpSnooping.openDevice')}
            onAction={openDevice}
          />
        }
      >
        {() => (
          <>
            <Card>
              <FunctionIntroBlock
                extendText={{ valueArr: [t(`NetDevDhcpSnooping.${isShowPort ? 'noticePort1' : 'noticeSnooping'}`)] }}
                sourceImg={isShowPort ? getImage(t('imgPath.NetDevDhcpSnooping_DhcpSnooping_dhcpTips')) : undefined}
              />
            </Card>
            <Rows>
              {isUnknown ? (
                <Row title={t('NetDevDhcpSnooping.all')} value={t('common.unknow')} />
              ) : (
                <SwitchRow
                  title={t('NetDevDhcpSnooping.all')}
                  value={isAnyOn}
                  loading={snooping.isWriting}
                  disabled={!readySwitches.length || !isRead || !!lookOnly}
                  onChange={(enable) => snooping.turn(readySwitches, enable)}
                />
              )}
            </Rows>
            <Rows>
              {switches.map((snoopSwitch) => (
                <Fragment key={snoopSwitch.serialNumber}>
                  <DeviceRow
                    device={snoopSwitch.device}
                    notes={[snoopSwitch.serialNumber, noteOf(snoopSwitch)]}
                    control={controlFor(snoopSwitch)}
                  />
                  {isShowPort && isShownOn(snoopSwitch) ? portsOf(snoopSwitch) : null}
                </Fragment>
              ))}
            </Rows>
            {namesWithoutTrust.length ? (
              <LateNotice text={t('NetDevDhcpSnooping.noTrustedAt', { switches: listed(namesWithoutTrust) })} />
            ) : null}
            {isRead ? null : <Skeleton />}
            {snooping.isWriting ? <Text style={type.note}>{t('NetDevDhcpSnooping.setConfig')}</Text> : null}
          </>
        )}
      </Reading>
    </Screen>
  );
}

/** Enough for two rows of ports. The switches below mustn't move when the ports have been read. */
const PORTS_HEIGHT = 168;

const styles = StyleSheet.create({
  // Within the card of the switch.
  ports: { paddingTop: 0, boxShadow: 'none', minHeight: PORTS_HEIGHT },
  loading: { paddingHorizontal: space.l, minHeight: PORTS_HEIGHT },
});
