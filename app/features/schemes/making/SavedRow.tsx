/*
 * Draws one saved quote as a row and hands its presses back through callbacks: the row itself
 * opens the quote, the buttons share or manage it. It keeps no state.
 */
import { StyleSheet, Text, View } from 'react-native';
import { IconTile } from '#/components/screen/IconTile';
import { Row } from '#/components/screen/Row';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { RowTools } from '../RowTools';
import type { SchemeListEntry } from './schemeRecords';
import { sceneIcon } from './schemeScenes';
import { schemeText } from './schemeTexts';

/**
 * `||` also replaces an empty name, which `??` would let through. `SavedTab` puts the same text in
 * its question before deleting, so the user recognises the row there.
 */
export const nameOf = ({ projectName }: SchemeListEntry) => projectName || I18n.t('makeSchemes.unnamed');

/**
 * Without `onShare` an empty array is spread into `tools`, so the share button is missing and the
 * manage button stands alone.
 */
type Props = { row: SchemeListEntry; onOpen: () => void; onShare?: () => void; onManage: () => void };

/** A saved quote in the list: its name and date, with buttons to share and to manage it. */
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
      <RowTools
        name={nameOf(row)}
        tools={[
          ...(onShare ? [{ icon: 'share-variant', label: I18n.t('makeSchemes.share'), onPress: onShare }] : []),
          { icon: 'dots-horizontal', label: schemeText('manage'), onPress: onManage },
        ]}
      />
    }
  />
);

const styles = StyleSheet.create({
  name: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1 },
});
