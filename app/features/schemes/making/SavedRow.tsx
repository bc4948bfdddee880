import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { IconTile } from '#/components/screen/IconTile';
import { Row } from '#/components/screen/Row';
import { size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { SchemeListEntry } from './schemeRecords';
import { sceneIcon } from './schemeScenes';
import { schemeText } from './schemeTexts';

export const nameOf = ({ projectName }: SchemeListEntry) => projectName || I18n.t('makeSchemes.unnamed');

type ToolProps = { icon: string; label: string; onPress: () => void };

const Tool = ({ icon, label, onPress }: ToolProps) => (
  <Press aria-label={label} onPress={onPress} style={styles.tool}>
    <Iconfont name={icon} size={20} color={Colors.text2} />
  </Press>
);

type Props = { row: SchemeListEntry; onOpen: () => void; onShare?: () => void; onManage: () => void };

/** A saved quote. */
export const SavedRow = ({ row, onOpen, onShare, onManage }: Props) => (
  <Row
    title={
      <View style={styles.name}>
        <IconTile name={sceneIcon(row.sceneType)} size={40} />
        <View style={styles.words}>
          <Text numberOfLines={2} style={type.name}>
            {nameOf(row)}
          </Text>
          <Text style={type.note}>{row.createTime}</Text>
        </View>
      </View>
    }
    onPress={onOpen}
    arrow={false}
    control={
      <View style={styles.tools}>
        {onShare ? (
          <Tool icon="share-variant" label={`${I18n.t('makeSchemes.share')}: ${nameOf(row)}`} onPress={onShare} />
        ) : null}
        <Tool icon="dots-horizontal" label={`${schemeText('manage')}: ${nameOf(row)}`} onPress={onManage} />
      </View>
    }
  />
);

const styles = StyleSheet.create({
  name: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1 },
  tools: { flexDirection: 'row', marginRight: -space.m },
  tool: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
});
