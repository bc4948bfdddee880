/*
 * Turns search results of any class into pressable cards. Each card takes its picture or icon from
 * `Thumbnail` and its second line from `noteOf`, and `piecesOf` cuts the name so that found words
 * get their own colour. A press goes through `open`, which records the click and then passes the
 * result's target to the navigation handler.
 */
import { useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { IconTile } from '#/components/screen/IconTile';
import { radius, shadow, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { nimboKeyMapSceneTypeName } from '#/core/helpers/sceneType';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { piecesOf } from './pieces';
import type { SearchItem } from './SearchItem';
import { searchNavigateHandler } from './searchNavigateHandler';

type Props = { searchWords: string[]; bigClass: string; items: SearchItem[] };

const icons: Record<string, string> = {
  project: 'wangluoxiangmu',
  product: 'package-variant',
  scheme: 'fangan1',
  robot: 'wenti',
};

/**
 * Used for both the picture and the icon tile, so a card keeps its layout when one replaces the
 * other.
 */
const PICTURE_SIZE = 44;

function Thumbnail({ item }: { item: SearchItem }) {
  // Set once the picture fails to load. The card then shows its icon for as long as it stays
  // mounted.
  const [missing, setMissing] = useState(false);
  const { picUrl, picMode, openMode } = item.rst;
  // An empty `picUrl` counts as no picture, as with a product that came without one.
  if (picMode === 'remote' && picUrl && !missing) {
    return <Image source={{ uri: picUrl }} onError={() => setMissing(true)} style={styles.picture} />;
  }
  // Classes without an entry in `icons`, such as "op", are told apart by how they open: "local"
  // gives the dashboard icon, "webview" the web icon.
  const name = icons[item.bigClass] ?? (openMode === 'local' ? 'view-dashboard' : 'web');
  return <IconTile name={name} size={PICTURE_SIZE} round={item.bigClass === 'op'} />;
}

const noteOf = ({ bigClass, name, details, rst }: SearchItem) => {
  // Details that only repeat the name are dropped. A quote, for example, has its project name in
  // both, so its card shows no note.
  if (bigClass !== 'project') return details === name ? '' : details;
  const scene = nimboKeyMapSceneTypeName(rst.sceneType);
  // A project without a network record counts as not synced too, since the optional chain then
  // gives undefined. Any status but "SYNCOK" adds the label after the scene.
  return rst.params?.network?.syncNimboStatus === 'SYNCOK' ? scene : `${scene} · ${I18n.t('Search.notSynced')}`;
};

const open = (item: SearchItem) => {
  const { openMode, link, params } = item.rst;
  trackEvent(eventRecords.evClickGlobalSearchResult, { bigClass: item.bigClass, link });
  // `params` is spread first, so the three fields after it win over params of the same name.
  // Nothing waits for the promise.
  void searchNavigateHandler({ ...params, openMode, pageName: link, title: item.name });
};

/** Shows search results as cards, with the searched words marked. A press opens the result. */
export const ResultList = ({ searchWords, bigClass, items }: Props) =>
  items.map((item, index) => {
    const note = noteOf(item);
    // Only projects bring an `lnid`. For other results the link alone would not be unique, since
    // all help questions share the link "Faq", so the index is added to the key.
    return (
      <Press
        key={item.rst.lnid ?? `${bigClass} ${item.rst.link} ${index}`}
        onPress={() => open(item)}
        style={styles.card}
        pressedStyle={styles.pressed}
      >
        <Thumbnail item={item} />
        <View style={styles.words}>
          <Text numberOfLines={2} style={type.name}>
            {piecesOf(item.name ?? '', searchWords).map(({ text, start, isFound }) => (
              <Text key={start} style={isFound && styles.found}>
                {text}
              </Text>
            ))}
          </Text>
          {note ? (
            <Text numberOfLines={2} style={type.note}>
              {note}
            </Text>
          ) : null}
          {item.tags?.length ? (
            <View style={styles.tags}>
              {item.tags.map((tag) => (
                <Text key={tag} style={styles.tag}>
                  {tag}
                </Text>
              ))}
            </View>
          ) : null}
        </View>
      </Press>
    );
  });

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    padding: space.m,
    borderRadius: radius.card,
    backgroundColor: Colors.bg3,
    ...shadow.card,
  },
  pressed: { backgroundColor: Colors.primary01 },
  picture: { width: PICTURE_SIZE, height: PICTURE_SIZE, borderRadius: radius.tile, backgroundColor: Colors.bg1 },
  words: { flex: 1, gap: 2 },
  found: { color: Colors.primary5 },
  tags: { flexDirection: 'row', flexWrap: 'wrap', gap: 6, marginTop: 2 },
  tag: {
    ...type.note,
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: radius.badge,
    overflow: 'hidden',
    backgroundColor: Colors.bg1,
  },
});
