import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { radius, shadow, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { sceneKeyList } from '#/model/scene/smart/sceneKeyList';

/** A type of site that a network can have, as an office or a hotel. */
export type Scene = { key: string; title: string; programs: string[]; isChecked: boolean };

type Props = {
  scene: Scene;
  onPress: () => void;
  /** The user's own name for the scene. */
  alias?: string;
  onRename?: () => void;
};

const pictureOf = ({ key }: Scene) => getImage(sceneKeyList[key]?.sceneImg ?? 'scene_COMMON');

const Mark = ({ isChecked }: Pick<Scene, 'isChecked'>) => (
  <Iconfont
    name={isChecked ? 'check-circle' : 'checkbox-blank-circle-outline'}
    color={isChecked ? Colors.primary5 : Colors.text3}
  />
);

const Choice = ({ scene, alias, onPress, style, children }: Props & { style?: object; children: ReactNode }) => (
  <Press role="radio" aria-checked={scene.isChecked} aria-label={alias || scene.title} onPress={onPress} style={style}>
    {children}
  </Press>
);

const renameLabelFor = (name: string) => labelled(I18n.t('sceneApply.editName'), name);

/**
 * Draws a narrow card for a kind of site, such as an office or a hotel, which a press chooses. With `onRename`, the
 * user can also change its name. Three stand side by side.
 */
export function SceneTile(props: Props) {
  const { scene, alias, onRename } = props;
  const name = alias || scene.title;
  const words = (
    <Text numberOfLines={onRename ? 1 : 2} style={styles.words}>
      {name}
    </Text>
  );
  return (
    <View style={[styles.card, styles.tile, scene.isChecked && styles.chosen]}>
      <Choice {...props}>
        <Picture source={pictureOf(scene)} style={styles.picture} />
        {onRename ? <StatusBadge text={I18n.t('domain.customize')} style={styles.badge} /> : null}
        <View style={styles.corner}>
          <Mark isChecked={scene.isChecked} />
        </View>
      </Choice>
      {onRename ? (
        <Press aria-label={renameLabelFor(name)} onPress={onRename} style={styles.name}>
          {words}
          <Iconfont name="bianji" size={16} color={Colors.primary5} />
        </Press>
      ) : (
        <View style={styles.name}>{words}</View>
      )}
    </View>
  );
}

/**
 * Draws a wide card for a kind of site, such as an office or a hotel, with the programmes that it offers. A press
 * chooses it. With `onRename`, the user can also change its name.
 */
export function SceneCard(props: Props) {
  const { scene, alias, onRename } = props;
  const name = alias || scene.title;
  return (
    <View style={[styles.card, styles.wide, scene.isChecked && styles.chosen]}>
      <View style={styles.head}>
        <Choice {...props} style={styles.choice}>
          <Mark isChecked={scene.isChecked} />
          <Picture source={pictureOf(scene)} style={styles.small} />
          <Text numberOfLines={2} style={styles.title}>
            {name}
          </Text>
        </Choice>
        {onRename ? (
          <Press aria-label={renameLabelFor(name)} onPress={onRename} style={styles.pencil}>
            <Iconfont name="bianji" size={20} color={Colors.primary5} />
          </Press>
        ) : null}
      </View>
      <View style={styles.programs}>
        {scene.programs.map((program) => (
          <Text key={program} style={styles.program}>
            {program}
          </Text>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    borderRadius: radius.card,
    borderWidth: 2,
    borderColor: Colors.bg3,
    backgroundColor: Colors.bg3,
    ...shadow.card,
  },
  chosen: { borderColor: Colors.primary5 },
  tile: { flexBasis: '30%', flexGrow: 1, maxWidth: '31.8%', paddingTop: space.s, paddingHorizontal: 2 },
  picture: { width: '100%' },
  corner: { position: 'absolute', top: 0, right: 0 },
  badge: { position: 'absolute', bottom: 0, alignSelf: 'center' },
  name: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs,
    minHeight: size.touch,
  },
  words: { ...type.text, flexShrink: 1, textAlign: 'center' },
  wide: { width: '100%', padding: space.m, gap: space.s },
  head: { flexDirection: 'row', alignItems: 'center' },
  choice: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: space.s, minHeight: size.touch },
  small: { width: 48 },
  title: { ...type.name, flex: 1 },
  pencil: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
  programs: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s },
  program: {
    ...type.note,
    paddingHorizontal: space.s,
    paddingVertical: space.xs,
    borderRadius: radius.badge,
    backgroundColor: Colors.bg1,
  },
});
