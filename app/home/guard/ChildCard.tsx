import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { ActionSheet } from '#/components/kit/ActionSheet';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { ask } from '#/components/overlay/ask';
import { askBefore } from '#/components/overlay/askBefore';
import { askName } from '#/components/overlay/askName';
import { Card } from '#/components/screen/Card';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { size, space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { clientName } from '#/core/helpers/staInfo';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { MakerTile } from '#/features/clients';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { clockAt, currentAccessOf } from '#/model/clients/aclRules';
import { checkClientName } from '#/model/clients/renameClient';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isLookOnly } from '../shared/LookOnly';
import { endGuard, type ForNow, renameGuarded, setForNow } from './changeGuard';
import { hasGuardService, stateOf } from './guarded';
import { UsagePie } from './UsagePie';
import { guardKey, showGuardChange, showName, showUnguarded } from './useGuarded';

type Props = {
  network: NetworkRecord;
  client: AclStaInfo;
  onEnded?: () => void;
};

const breakMinutes = [30, 60, 120] as const;

const untilMidnight = ({ timezone }: NetworkRecord) => {
  const now = clockAt(timezone);
  return Math.max(1, 24 * 60 - now.getHours() * 60 - now.getMinutes());
};

/** A guarded client and what it may do now. */
export function ChildCard({ network, client, onEnded }: Props) {
  const t = I18n.t;
  const name = clientName(client);
  const key = guardKey(network);
  const [chosen, setChosen] = useState<ForNow>(null);
  const forNow = useWrite(
    async (current: ForNow) => {
      setChosen(current);
      await setForNow(network, client, current);
      const isUnlimited = current === 'unlimited';
      showGuardChange(network, client.mac, ({ ruleList, ...guard }) => ({
        ...guard,
        pause: isUnlimited ? 1 : 0,
        disconnect: current && !isUnlimited ? current.minutes : 0,
        ruleList: current ? ruleList : ruleList?.filter((rule) => rule.type !== 'single'),
      }));
    },
    key,
    () => toast.success(t('guardKid.done'), 1000),
  );
  const rename = useWrite(
    async (alias: string) => {
      await renameGuarded(network, client, alias);
      showName(network, client.mac, alias);
    },
    key,
    () => toast.success(t('netInfo.updateTerminalNameSuccess')),
  );
  const end = useWrite(
    async () => {
      await endGuard(network, client);
      showUnguarded(network, client.mac);
    },
    key,
    () => {
      toast.success(t('guardKid.ended'));
      onEnded?.();
    },
  );
  const isBusy = forNow.isBusy || rename.isBusy || end.isBusy;
  const isLocked = isBusy || isLookOnly(network);

  const askToEnd = () =>
    askBefore(
      { title: t('guardKid.endTitle', { name }), message: t('guardKid.cancelGuardTip'), act: t('guardKid.end') },
      () => end.run(),
    );
  const openMenu = () =>
    ActionSheet.showActionSheetWithOptions(
      {
        title: name,
        options: [t('homeDeviceInfo.editName'), t('guardKid.end'), t('common.cancel')],
        cancelButtonIndex: 2,
        destructiveButtonIndex: 1,
      },
      (index) => {
        if (index === 1) askToEnd();
        if (index) return;
        askName({
          title: t('homeDeviceInfo.editName'),
          id: client.mac,
          name,
          check: checkClientName,
          onConfirm: rename.run,
        });
      },
    );

  const disconnect = () => {
    const isTimed = hasGuardService(network);
    const minutes = isTimed ? [...breakMinutes, untilMidnight(network)] : [untilMidnight(network)];
    const options = isTimed
      ? [t('guardKid.halfHour'), t('guardKid.hour'), t('guardKid.twoHours'), t('guardKid.restOfDay')]
      : [t('guardKid.restOfDay')];
    ActionSheet.showActionSheetWithOptions(
      {
        title: t('guardKid.offTitle', { name }),
        message: t('guardKid.offText'),
        options: [...options, t('common.cancel')],
        cancelButtonIndex: options.length,
      },
      (index) => {
        const length = minutes[index];
        if (length) forNow.run({ minutes: length });
      },
    );
  };
  const allowAll = () =>
    ask({
      title: t('guardKid.allAllow'),
      message: t(hasGuardService(network) ? 'guardKid.allAllowTip' : 'guardKid.allAllowToday'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('guardKid.startEdit'), onPress: () => forNow.run('unlimited') },
      ],
    });

  const state = stateOf(client);
  const access = currentAccessOf(client.guardInfo);
  return (
    <Card>
      <View style={styles.head}>
        <MakerTile client={client} fromNimbo size={48} />
        <View style={styles.words}>
          <Text role="heading" numberOfLines={1} style={type.title}>
            {name}
          </Text>
          <StatusBadge {...state} style={styles.state} />
        </View>
        <Press aria-label={t('guardKid.more', { name })} disabled={isLocked} onPress={openMenu} style={styles.more}>
          <Iconfont name="dots-horizontal" color={Colors.text2} />
        </Press>
      </View>
      {client.onlineInfo ? <UsagePie usage={client.onlineInfo} /> : null}
      {access === 'free' || access === 'off' ? (
        <Button type="primary" disabled={isLocked} loading={isBusy} onPress={() => forNow.run(null)}>
          {t(access === 'free' ? 'guardKid.limitsBack' : 'guardKid.backOn')}
        </Button>
      ) : (
        <View style={styles.acts}>
          {access === 'resting' ? null : (
            <Button
              disabled={isLocked}
              loading={forNow.isBusy && chosen !== 'unlimited'}
              onPress={disconnect}
              style={styles.act}
              textStyle={styles.off}
            >
              {t('guardKid.turnOff')}
            </Button>
          )}
          <Button
            disabled={isLocked}
            loading={forNow.isBusy && chosen === 'unlimited'}
            onPress={allowAll}
            style={styles.act}
          >
            {t('guardKid.allAllow')}
          </Button>
        </View>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, minWidth: 0, gap: space.xs },
  state: { alignSelf: 'flex-start', maxWidth: '100%' },
  more: {
    width: size.touch,
    height: size.touch,
    alignItems: 'center',
    justifyContent: 'center',
    marginRight: -space.s,
  },
  acts: { flexDirection: 'row', flexWrap: 'wrap', gap: space.m },
  act: { flexGrow: 1, paddingHorizontal: space.m },
  off: { color: Colors.danger5 },
});
