import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Phrase } from '#/components/screen/Phrase';
import { size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';

/** A fact on a card: "name: value", or only a note. */
export const Line = ({ name, value }: { name: string; value?: string }) => (
  <Text style={type.text}>
    {value === undefined ? (
      <Text style={styles.name}>{name}</Text>
    ) : (
      <Phrase text="common.labelled" params={{ label: name, value }} marks={{ label: styles.name }} />
    )}
  </Text>
);

type Actions = { name: string; onEdit: () => void; onDelete: () => void };

/** The buttons at the right of a card's title. `name`: what they belong to, for screen readers. */
export const CardActions = ({ name, onEdit, onDelete }: Actions) => (
  <View style={styles.actions}>
    <Press aria-label={labelled(I18n.t('components.edit'), name)} onPress={onEdit} style={styles.action}>
      <Iconfont name="bianji" size={20} color={Colors.text2} />
    </Press>
    <Press aria-label={labelled(I18n.t('common.delete'), name)} onPress={onDelete} style={styles.action}>
      <Iconfont name="shanchu" size={20} color={Colors.text2} />
    </Press>
  </View>
);

const styles = StyleSheet.create({
  name: { color: Colors.text2 },
  actions: { flexDirection: 'row', marginVertical: -space.s, marginRight: -space.m },
  action: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
});
