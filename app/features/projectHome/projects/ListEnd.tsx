import { useMemo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { DeviceCounts } from './DeviceCounts';
import { totalCounts } from './deviceTotals';

type Props = {
  projects: NetworkRecord[];
  /** Changes whenever the records, which change in place, may have changed. */
  version: number;
};

/** Ends the list of projects with the slogan and, if there are several projects, the number of all their devices. */
export function ListEnd({ projects, version }: Props) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the records change in place
  const counts = useMemo(() => totalCounts(projects), [projects, version]);
  return (
    <View style={styles.end}>
      <View style={styles.totals}>
        {counts.length && projects.length > 1 ? (
          <>
            <Text style={type.note}>{I18n.t('projectV2.allDevices')}</Text>
            <DeviceCounts counts={counts} style={styles.counts} />
          </>
        ) : null}
      </View>
      <View style={styles.slogan}>
        <Picture source={getImage('applogo')} style={styles.logo} />
        <Text style={styles.text}>{`${I18n.t('projectV2.slogan1')}\n${I18n.t('projectV2.slogan2')}`}</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  end: { gap: space.xl, paddingTop: space.s, paddingBottom: space.l },
  totals: { alignItems: 'center', gap: space.s, minHeight: 42 },
  counts: { justifyContent: 'center' },
  slogan: { alignItems: 'center', gap: space.s },
  logo: { width: 56 },
  text: { ...type.note, color: Colors.text2, textAlign: 'center' },
});
