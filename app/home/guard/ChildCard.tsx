/*
 * Shows what one client may do now, with the buttons and the menu that change it. Each action is a
 * write under the same guard key: it first awaits a function from `changeGuard`, then updates the
 * cached client with a function from `useGuarded`, so a failed request leaves the cache as it was.
 * `currentAccessOf` decides which buttons appear, and these all lead to `saveAccess`, while the
 * menu leads to `saveName` and `endLimits`.
 */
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
import { rememberScreen } from '#/core/rememberScreen';
import { I18n } from '#/core/text/I18n';
import { MakerTile } from '#/features/clients';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { clockAt, currentAccessOf } from '#/model/clients/aclRules';
import { checkClientName } from '#/model/clients/renameClient';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isLookOnly } from '../shared/LookOnly';
import { endGuard, renameGuarded, setTemporaryAccess, type TemporaryAccess } from './changeGuard';
import { hasGuardService, stateOf } from './guarded';
import { UsagePie } from './UsagePie';
import { guardKey, showGuardChange, showName, showUnguarded } from './useGuarded';

type Props = {
  network: NetworkRecord;
  client: AclStaInfo;
  /** Whether it shows how long the client was online today. */
  showsUsage?: boolean;
  /**
   * Called once the limits have ended, but only if the user is still on the screen where he ended
   * them.
   */
  onEnded?: () => void;
  /** Opens the page of the client's limits, when the user presses its name. */
  onOpen?: () => void;
};

/**
 * The order must match the first three labels in `askHowLong`, since a choice is looked up by its
 * index.
 */
const offlineMinutes = [30, 60, 120] as const;

/**
 * Counts by the clock of the network's time zone, in whole minutes. At 21:30 it gives 1440 - 1260
 * - 30 = 150. The result is at least 1, which matters because `askHowLong` takes 0 for no choice.
 */
const minutesUntilMidnight = ({ timezone }: NetworkRecord) => {
  const now = clockAt(timezone);
  return Math.max(1, 24 * 60 - now.getHours() * 60 - now.getMinutes());
};

/** The client's picture, its name and what it may do now. With `onOpen` the user can press them. */
function ChildHead({ client, onOpen }: Pick<Props, 'client' | 'onOpen'>) {
  const name = clientName(client);
  const state = stateOf(client);
  const content = (
    <>
      <MakerTile client={client} fromNimbo size={48} />
      <View style={styles.words}>
        <Text role="heading" numberOfLines={1} style={type.title}>
          {name}
        </Text>
        <StatusBadge {...state} style={styles.state} />
      </View>
    </>
  );
  // The label replaces the content for screen readers, so it has to hold the state as well as the
  // name.
  return onOpen ? (
    <Press aria-label={`${name} ${state.text}`} onPress={onOpen} style={styles.client}>
      {content}
    </Press>
  ) : (
    <View style={styles.client}>{content}</View>
  );
}

/**
 * A child's device: what it may do now, and how long it was online today. Buttons take it off the Internet for some
 * time, lift its limits for now, or let the usual ones apply again. Its menu renames it or ends its limits; then
 * `onEnded` is called.
 */
export function ChildCard({ network, client, showsUsage, onEnded, onOpen }: Props) {
  const t = I18n.t;
  const name = clientName(client);
  const key = guardKey(network);
  // Remembers the last choice only to tell which button is to show that it is loading. It isn't
  // reset after the write, so it has a meaning only together with `saveAccess.isBusy`.
  const [chosenAccess, setChosenAccess] = useState<TemporaryAccess>(null);
  const saveAccess = useWrite(
    async (newAccess: TemporaryAccess) => {
      // Set before the request, so that the right button shows the loading state while it runs.
      setChosenAccess(newAccess);
      await setTemporaryAccess(network, client, newAccess);
      const isUnlimited = newAccess === 'unlimited';
      // Mirrors the saved choice in the cache. `{ minutes: 30 }` gives `pause` 0 and `disconnect`
      // 30, "unlimited" gives 1 and 0, and both keep the rules. `null` sets both to 0 and also
      // drops the rules of type "single", so that no temporary one is left in the list.
      showGuardChange(network, client.mac, ({ ruleList, ...guard }) => ({
        ...guard,
        pause: isUnlimited ? 1 : 0,
        disconnect: newAccess && !isUnlimited ? newAccess.minutes : 0,
        ruleList: newAccess ? ruleList : ruleList?.filter((rule) => rule.type !== 'single'),
      }));
    },
    key,
    () => toast.success(t('guardKid.done'), 1000),
  );
  const saveName = useWrite(
    async (alias: string) => {
      await renameGuarded(network, client, alias);
      showName(network, client.mac, alias);
    },
    key,
    () => toast.success(t('netInfo.updateTerminalNameSuccess')),
  );
  const endLimits = useWrite(async () => {
    // Must come before the request, as the user may leave the screen while it runs.
    const isHere = rememberScreen();
    await endGuard(network, client);
    // Not in `onDone`: without limits, the client has no card any more that could wait for it.
    toast.success(t('guardKid.ended'));
    // Runs before `showUnguarded`, because that change to the cache takes this card away.
    if (isHere()) onEnded?.();
    showUnguarded(network, client.mac);
  }, key);
  // A write of any kind locks the whole card, so a second change can't be started from it before
  // the first has ended.
  const isBusy = saveAccess.isBusy || saveName.isBusy || endLimits.isBusy;
  const isLocked = isBusy || isLookOnly(network);

  const askToEnd = () =>
    askBefore(
      { title: t('guardKid.endTitle', { name }), message: t('guardKid.cancelGuardTip'), act: t('guardKid.end') },
      () => endLimits.run(),
    );
  const askForName = () =>
    askName({
      title: t('homeDeviceInfo.editName'),
      id: client.mac,
      name,
      check: checkClientName,
      onConfirm: saveName.run,
    });
  /** Opens a menu that renames the client or ends its limits. */
  const openMenu = () =>
    ActionSheet.showActionSheetWithOptions(
      {
        title: name,
        options: [t('homeDeviceInfo.editName'), t('guardKid.end'), t('common.cancel')],
        cancelButtonIndex: 2,
        destructiveButtonIndex: 1,
      },
      (index) => {
        // The indexes follow the order of `options`. Index 2, the cancel button, matches neither
        // line, so nothing happens.
        if (index === 0) askForName();
        if (index === 1) askToEnd();
      },
    );

  /**
   * Asks for how long the client is to have no Internet, and cuts it off. Older routers only do so for the rest of the
   * day.
   */
  const askHowLong = () => {
    const canChooseTime = hasGuardService(network);
    // `minutes` and `options` must keep the same order and length. With a choice of times, index 3
    // is the rest of the day, and index 4 is the cancel button that is added at the end. On older
    // routers these are 0 and 1.
    const minutes = canChooseTime
      ? [...offlineMinutes, minutesUntilMidnight(network)]
      : [minutesUntilMidnight(network)];
    const options = canChooseTime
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
        // The index of the cancel button lies past the end of `minutes`, so this is `undefined`
        // and nothing is saved.
        const chosenMinutes = minutes[index];
        if (chosenMinutes) saveAccess.run({ minutes: chosenMinutes });
      },
    );
  };
  const askToLiftLimits = () =>
    ask({
      title: t('guardKid.allAllow'),
      message: t(hasGuardService(network) ? 'guardKid.allAllowTip' : 'guardKid.allAllowToday'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('guardKid.startEdit'), onPress: () => saveAccess.run('unlimited') },
      ],
    });

  // "free" and "off" are both temporary states, so one button ends either by saving `null`. For
  // "resting", the button that cuts the client off is left out, and only the one that lifts the
  // limits remains. In any other state both are shown.
  const access = currentAccessOf(client.guardInfo);
  return (
    <Card>
      <View style={styles.head}>
        <ChildHead {...{ client, onOpen }} />
        <Press aria-label={t('guardKid.more', { name })} disabled={isLocked} onPress={openMenu} style={styles.more}>
          <Iconfont name="dots-horizontal" color={Colors.text2} />
        </Press>
      </View>
      {showsUsage && (client.onlineInfo || hasGuardService(network)) ? <UsagePie usage={client.onlineInfo} /> : null}
      {access === 'free' || access === 'off' ? (
        <Button type="primary" disabled={isLocked} loading={isBusy} onPress={() => saveAccess.run(null)}>
          {t(access === 'free' ? 'guardKid.limitsBack' : 'guardKid.backOn')}
        </Button>
      ) : (
        <View style={styles.acts}>
          {access === 'resting' ? null : (
            <Button
              disabled={isLocked}
              loading={saveAccess.isBusy && chosenAccess !== 'unlimited'}
              onPress={askHowLong}
              style={styles.act}
              textStyle={styles.off}
            >
              {t('guardKid.turnOff')}
            </Button>
          )}
          <Button
            disabled={isLocked}
            loading={saveAccess.isBusy && chosenAccess === 'unlimited'}
            onPress={askToLiftLimits}
            style={styles.act}
          >
            {t('guardKid.allAllow')}
          </Button>
        </View>
      )}
    </Card>
  );
}

/**
 * `flex: 1` on `client` and `words` gives the name the width that the picture and the menu button
 * leave, so a long name is cut to its one line and doesn't push the button out.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  client: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: space.m },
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
