import type { ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { FlowItem, SceneApplicationItem, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { needsLineSpeed } from './edits';
import { addItem, openApplication, openItem, type SceneContext } from './openItem';
import { hasRoom } from './planChecks';
import type { SceneState } from './sceneState';

export type StepName = 'wireless' | 'wired' | 'application';

const words = (key: string, params?: object) => I18n.t(`pageSceneConfig.${key}`, params);

/** Returns `text` for an item that is on, and "off" for others. */
const stateOf = ({ isOpen }: { isOpen: boolean }, text: string): ReactNode =>
  isOpen ? <Text style={styles.on}>{text}</Text> : <Text style={styles.off}>{words('notOpened')}</Text>;

/** Says that a Wi-Fi has no password. */
export const passwordNoteFor = ({ isOpen, workType, wireCfg }: SceneBusinessItem): string | undefined =>
  isOpen && workType === 'wireless' && !wireCfg.ssidPassword ? I18n.t('pageSceneWirelessItem.openWifi') : undefined;

type BusinessesProps = {
  context: SceneContext;
  workType: SceneBusinessItem['workType'];
  /** The keys of the texts above the list and on the button below it. */
  intro: string;
  addLabel: string;
};

/**
 * Lists the Wi-Fis or the wired networks that the devices can have, and whether each is on. A press opens the editor,
 * and a button adds another one if there is room.
 */
const Businesses = ({ context, workType, intro, addLabel }: BusinessesProps) => {
  const { scene, masterType } = context;
  const isWireless = workType === 'wireless';
  const items = (isWireless ? scene.wirelessList : scene.lineNetList).filter(({ enable }) => enable);
  return (
    <>
      <Text style={type.text}>{words(intro, { sceneNameEn: scene.sceneName })}</Text>
      {items.length ? (
        <Rows>
          {items.map((item) => {
            const detail = isWireless ? item.wireCfg.ssidName : item.ipRange.ipaddr;
            // A Wi-Fi is often listed by the name that it has on the air.
            const isTitle = detail === item.workName;
            return (
              <Row
                key={item.keyId}
                icon={isWireless ? 'wifi' : 'ethernet'}
                title={item.workName}
                note={passwordNoteFor(item)}
                value={stateOf(item, isTitle ? words('opened') : detail)}
                onPress={() => openItem(context, item)}
              />
            );
          })}
        </Rows>
      ) : (
        <Empty icon={isWireless ? 'wifi' : 'ethernet'} title={words('nothingYet')} />
      )}
      {hasRoom(scene, masterType, workType) ? (
        <Button icon={<Iconfont name="plus" color={Colors.primary5} />} onPress={() => addItem(context, workType)}>
          {words(addLabel)}
        </Button>
      ) : null}
    </>
  );
};

/** Returns the speeds of the whole line, and why they matter if the user may never have seen them. */
const lineSpeedNoteFor = (scene: SceneState, { flowCfg }: FlowItem) => {
  const down = I18n.t('pageFlowCtrl.down', { totalDownEn: flowCfg.totalDown });
  const up = I18n.t('pageFlowCtrl.up', { totalUpEn: flowCfg.totalUp });
  const speeds = `${down} · ${up}`;
  return needsLineSpeed(scene) ? `${speeds}\n${words('neededByLimits')}` : speeds;
};

const noteFor = (scene: SceneState, item: SceneApplicationItem) => {
  if (item.key === 'DhcpSnooping') return words('worksAtOnce');
  return item.isOpen && item.key === 'flowCtrl' ? lineSpeedNoteFor(scene, item) : undefined;
};

/**
 * Lists the applications that the devices can have, such as television or flow control, and whether each is on. A press
 * opens its settings.
 */
const Applications = ({ context }: { context: SceneContext }) => (
  <>
    <Text style={type.text}>{words('applicationTip')}</Text>
    <Rows>
      {context.scene.applicationList
        .filter(({ enable }) => enable)
        .map((item) => (
          <Row
            key={item.key}
            title={item.workName}
            note={noteFor(context.scene, item)}
            value={stateOf(item, words('opened'))}
            onPress={() => openApplication(context, item)}
          />
        ))}
    </Rows>
  </>
);

/** Shows one step: the Wi-Fis, the wired networks, or the applications. */
export const SceneStep = ({ name, context }: { name: StepName; context: SceneContext }) => {
  if (name === 'application') return <Applications context={context} />;
  return name === 'wireless' ? (
    <Businesses context={context} workType="wireless" intro="accordingTip" addLabel="addWirelessNet" />
  ) : (
    <Businesses context={context} workType="lineNet" intro="accordingTip2" addLabel="addWiredNet" />
  );
};

// The title shrinks first, because a short value would break in two.
const beside = { flexShrink: 0, maxWidth: '60%' } as const;

const styles = StyleSheet.create({
  on: { ...type.text, ...beside, color: Colors.primary5 },
  off: { ...type.text, ...beside },
});
