import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { Switch } from '#/components/kit/Switch';
import { type Act, ActionListSheet } from '#/components/overlay/ActionListSheet';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { size, space, tones, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { dayPattern } from '#/core/helpers/format';
import { inZone } from '#/core/helpers/timezone';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ListedTunnel } from '#/services/cloud/customTunnels';
import { closeTarget, deleteTarget, isTunnelOpen, openTarget, targetsKey } from './targets';
import { copyAddress, openInBrowser, publicAddress } from './visit';

const HOUR_MS = 3600000;

/** "12-24 18:05" in the network's time zone. */
const endOf = ({ finishTime = 0, vaildTime = 0 }: ListedTunnel, { timezone }: NetworkRecord) =>
  inZone(finishTime + vaildTime * HOUR_MS, timezone).format(dayPattern('MM-DD HH:mm'));

/** Returns until when a device's tunnel is open, or that it is closed. */
const stateOf = (target: ListedTunnel, network: NetworkRecord) => {
  if (!isTunnelOpen(target)) return I18n.t('common.notOpened');
  const end = I18n.t('common.expiredAt', { time: endOf(target, network) });
  return [end, clockNote('project', network.timezone)].filter(Boolean).join(' · ');
};

type Props = { network: NetworkRecord; target: ListedTunnel };

/**
 * Shows a device of the network that the user can reach from anywhere. A switch opens and closes the tunnel to it.
 * While the tunnel is open, he can visit the device or copy its address; while it is closed, he can edit the device. He
 * can always delete it. If he may only look at the network, he can only visit the device.
 */
export function TargetCard({ network, target }: Props) {
  const t = I18n.t;
  const { name, ip, port, icon } = target;
  const isOpen = isTunnelOpen(target);
  const eventContext = { network, fromNimbo: true };
  const key = targetsKey(network);
  const writeName = `tunnel ${network.lnid} ${target.id}`;
  const toggle = useWrite(
    async (isOn: boolean) => {
      if (isOn) await openTarget(network, target);
      else await closeTarget(network, target);
      trackEvent(eventRecords.evClickChangeTunul, { ...target }, eventContext);
    },
    key,
    undefined,
    { name: writeName },
  );
  const remove = useWrite(
    async () => {
      trackEvent(eventRecords.evClickDelDev, { motion: 'deleteCustomTunnel', ...target }, eventContext);
      await deleteTarget(network, target);
    },
    key,
    () => toast.success(t('NetSceneSmart.deleteSuccess')),
    { name: writeName },
  );

  /** The entries of the open sheet: ways to visit the device, or its deletion. */
  const [acts, setActs] = useState<Act[]>([]);
  const openMenu = () =>
    setActs([{ act: 'deleteCustomTunnel', actName: t('sceneConfig.deleteRemoteDev'), actFunc: () => remove.run() }]);
  const visitActFor = (visitType: string, protocol: 'http' | 'https'): Act => ({
    act: visitType,
    actName: `${protocol}://${publicAddress(target)}/`,
    actNameLarge: t(`smartScene.${protocol}`),
    actFunc: () => {
      trackEvent(eventRecords.evClickVisitDev, { visitMode: 'phone', visitType, ...target }, eventContext);
      void openInBrowser(target, protocol);
    },
  });
  const copy = () => {
    trackEvent(eventRecords.evClickVisitDev, { visitMode: 'pc', ...target }, eventContext);
    void copyAddress(target);
  };
  const isBusy = toggle.isBusy || remove.isBusy;
  const mayChange = mayWrite(network) !== false;
  return (
    <Card>
      <View style={styles.line}>
        <IconTile name={icon === 'NVR' ? 'nvr' : 'server'} tone={isOpen ? 'primary' : 'neutral'} />
        <View style={styles.words}>
          <Text style={type.name}>{name}</Text>
          <Text style={type.note}>{`${ip}:${port}`}</Text>
          <Text style={[type.note, isOpen && styles.open]}>
            {isBusy ? t('common.pleaseWait') : stateOf(target, network)}
          </Text>
        </View>
        <Switch
          value={isOpen}
          loading={isBusy}
          disabled={!mayChange}
          accessibilityLabel={name}
          onChange={(isOn) => toggle.run(isOn)}
        />
      </View>
      {isOpen ? (
        <Text selectable style={type.text}>
          {t('smartScene.reachedAt', { address: publicAddress(target) })}
        </Text>
      ) : null}
      <View style={styles.line}>
        <View style={styles.buttons}>
          {isOpen ? (
            <>
              {icon === 'NVR' ? (
                <Button
                  size="middle"
                  style={styles.button}
                  disabled={isBusy}
                  onPress={() => setActs([visitActFor('visitHttp', 'http'), visitActFor('visitHttps', 'https')])}
                >
                  {t('smartScene.byPhone')}
                </Button>
              ) : null}
              <Button size="middle" style={styles.button} disabled={isBusy} onPress={copy}>
                {t('smartScene.byPC')}
              </Button>
            </>
          ) : (
            <Button
              size="middle"
              style={styles.button}
              disabled={isBusy}
              onPress={() => navigate('CustomTunnelManager', { network, fromNimbo: true, tunnel: target })}
            >
              {t('common.edit')}
            </Button>
          )}
        </View>
        {mayChange ? (
          <Press
            style={styles.more}
            disabled={isBusy}
            aria-label={labelled(t('components.more'), name)}
            onPress={openMenu}
          >
            <Iconfont name="hengdian" color={Colors.text2} />
          </Press>
        ) : null}
      </View>
      <ActionListSheet visible={acts.length > 0} actList={acts} onClosed={() => setActs([])} />
    </Card>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 1 },
  open: { color: tones.success.text },
  buttons: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: space.m },
  // As wide as its label needs: labels that don't fit side by side stand one below the other.
  button: { flexGrow: 1, width: 'auto', minWidth: '46%', paddingHorizontal: space.m },
  more: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
});
