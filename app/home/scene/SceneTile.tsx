import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Switch } from '#/components/kit/Switch';
import { ask } from '#/components/overlay/ask';
import { IconTile } from '#/components/screen/IconTile';
import { radius, shadow, space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { unbrokenName } from '#/core/text/unbroken';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { closeScene, readKeyOf } from './closeScene';
import type { SCENE_ITEM_LIST } from './sceneItems';
import type { SceneState } from './useSceneStates';

type Props = {
  item: (typeof SCENE_ITEM_LIST)[number];
  state: SceneState;
  network: NetworkRecord;
  staList?: AclStaInfo[];
  /** All routers are offline, or the user may only look. */
  isOffline: boolean;
  /** It takes both columns of the tab. */
  isWide: boolean;
  onPress: () => void;
};

/** Returns the second line of a tile. `hint`: the text that says what the item is for. */
const noteOf = ({ isOpen, subTips, isFailed }: SceneState, hint: string) => {
  if (isOpen) return subTips ?? I18n.t('scene.on');
  return I18n.t(isFailed ? 'scene.notRead' : hint);
};

/**
 * An item of the family tab, such as the guest Wi-Fi. A tap opens its page. While it is on, it has a switch that turns
 * it off, after a warning if something is lost.
 */
export function SceneTile({ item, state, network, staList, isOffline, isWide, onPress }: Props) {
  const t = I18n.t;
  const { key, icon, hint, risk, done } = item;
  const name = t(item.name);
  const { isOpen } = state;
  const note = noteOf(state, hint);
  const off = isOpen === false && t('scene.off');
  const close = useWrite(
    () => closeScene(network, key, staList),
    readKeyOf(network, key),
    () => done && toast.success(t(done), 2000),
    { name: `close ${key} ${network.lnid}` },
  );
  const onAnswer = (mayClose: boolean) => {
    trackEvent(eventRecords.evClickCloseScene, { key, name, checkClose: mayClose, groupId: network.nimboGroupId });
    if (mayClose) close.run();
  };
  const askToClose = () => {
    if (!risk) return onAnswer(true);
    ask({
      title: t('scene.closeTitle', { name: unbrokenName(name) }),
      message: t(risk),
      buttons: [
        { text: t('common.cancel'), style: 'cancel', onPress: () => onAnswer(false) },
        { text: t('scene.close'), style: 'danger', onPress: () => onAnswer(true) },
      ],
    });
  };
  return (
    <View style={[styles.cell, isWide && styles.wide]}>
      <Press
        aria-label={[name, note, off].filter(Boolean).join(' ')}
        onPress={onPress}
        style={[styles.tile, isWide && styles.row]}
        pressedStyle={styles.pressed}
      >
        <IconTile name={icon} tone={isOpen ? 'primary' : 'neutral'} />
        <View style={[isWide && styles.beside, isWide && !!isOpen && styles.spared]}>
          <Text style={type.name}>{unbrokenName(name)}</Text>
          <Text style={[type.note, !isWide && styles.note]}>{note}</Text>
        </View>
        {isOpen ? null : (
          <View style={[styles.onward, !isWide && styles.corner]}>
            {off ? <Text style={type.note}>{off}</Text> : null}
            <Iconfont name="youbian" size={20} color={Colors.text3} />
          </View>
        )}
      </Press>
      {isOpen ? (
        <View style={[styles.switch, isWide && styles.middle]}>
          <Switch
            value={!close.isBusy}
            loading={close.isBusy}
            disabled={isOffline}
            onChange={askToClose}
            accessibilityLabel={name}
          />
        </View>
      ) : null}
    </View>
  );
}

const SWITCH_WIDTH = 56;
const NOTE_LINE_HEIGHT = 16;

const styles = StyleSheet.create({
  cell: { width: '50%', padding: space.m / 2 },
  tile: {
    flex: 1,
    gap: space.m,
    padding: space.l,
    borderRadius: radius.card,
    backgroundColor: Colors.bg3,
    ...shadow.card,
  },
  wide: { width: '100%' },
  row: { flexDirection: 'row', alignItems: 'center' },
  beside: { flex: 1 },
  // Room for two lines: some hints have them, and a state that is read later has only one.
  note: { minHeight: 2 * NOTE_LINE_HEIGHT },
  spared: { paddingRight: SWITCH_WIDTH },
  onward: { flexDirection: 'row', alignItems: 'center' },
  corner: { position: 'absolute', top: space.l, right: space.m },
  pressed: { backgroundColor: Colors.primary01 },
  switch: { position: 'absolute', top: space.m / 2 + space.l, right: space.m / 2 + space.l },
  middle: { top: 0, bottom: 0, justifyContent: 'center' },
});
